import { StyleSheet } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { clearSelectedOrders, updateDeliveryFilter } from "@/store/slices/delivery";
import { Dropdown } from "@/ui/fields/Dropdown";
import { DELIVERY_FILTER_TYPES } from "./sections";

const views = DELIVERY_FILTER_TYPES.map(({ id, label }) => ({ label, value: id }));

/** The menu of the dispatch screen's views. */
export function DeliveryFilter() {
  const dispatch = useDispatch();
  const filter = useSelector(({ delivery }: RootState) => delivery.filter);
  const choose = (id: string) => {
    dispatch(updateDeliveryFilter(id));
    dispatch(clearSelectedOrders());
  };
  return <Dropdown items={views} value={filter} onChange={choose} placeholder="View" rows={7} style={styles.menu} />;
}

const styles = StyleSheet.create({ menu: { flex: 1, height: 64 } });
