import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { Product } from "@/records/menu";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { unreadable } from "../common/messages";
import { NO_COUNT, readCount } from "../common/numbers";
import { Cells, type Column, Entry } from "../common/RowList";
import { ProductListModal, pickMenu } from "./ProductListModal";

const COLUMNS: Column[] = [
  ["Product Name", 3],
  ["Last Update", 2],
  ["Status", 1.5],
  ["Current Stock", 2],
];

/** Its changes are the counts as typed. */
class BulkModal extends ProductListModal<string> {
  protected readonly title = "Bulk Edit";
  protected readonly columns = COLUMNS;

  protected getProducts() {
    return this.props.products.filter(({ INVENTORY }) => INVENTORY != null);
  }

  protected renderRow(product: Product) {
    return <BulkItem item={product} typed={this.state.changes[product.ID]} onChange={this.change} />;
  }

  /** Neither an emptied row is sent, nor one of a product that is no longer counted: either would switch its counting. */
  protected save() {
    const { changes } = this.state;
    const changed = this.getProducts()
      .filter(({ ID }) => changes[ID]?.trim())
      .sort((a, b) => a.ID - b.ID);
    const wrong = changed.find(({ ID }) => isWrong(changes[ID]));
    if (wrong) return showAlert(...unreadable(wrong.NAME));
    return this.saveInventories(changed.map(({ ID }) => ({ ID: String(ID), INVENTORY: Number(changes[ID]) })));
  }
}

export default setupReduxConnection(pickMenu)(BulkModal);

const isWrong = (typed = "") => typed.trim() !== "" && readCount(typed) === null;

interface ItemProps {
  item: Product;
  typed: string | undefined;
  onChange: (item: Product, typed: string) => void;
}

const BulkItem = memo(({ item, typed, onChange }: ItemProps) => {
  const { NAME, INVENTORY, DATE_INVENTORY_UPDATED: updated } = item;
  const isOut = INVENTORY! <= 0;
  return (
    <Cells columns={COLUMNS}>
      {NAME}
      {updated ? dayjs(updated).format("h:mmA M/DD/YY") : "-"}
      <View style={[styles.badge, isOut && styles.out]}>
        <TaveText style={styles.status}>{isOut ? "Sold out" : "In Stock"}</TaveText>
      </View>
      <Entry error={isWrong(typed) && NO_COUNT}>
        <EditableCounter label={NAME} value={typed ?? INVENTORY} onChange={(text) => onChange(item, text)} />
      </Entry>
    </Cells>
  );
});

const IN_STOCK_GREEN = "#0DAA6F";

const styles = StyleSheet.create({
  badge: {
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.M,
    borderRadius: RADIUS,
    backgroundColor: IN_STOCK_GREEN,
  },
  out: { backgroundColor: COLORS.SCHEDULE_RED },
  status: { fontSize: 16, color: WHITE },
});
