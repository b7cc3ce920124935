/*
 * Lists a patron's orders in a dialog and reports the one that is pressed. The owner calls open
 * through a ref with a loaded profile, whose name and orders are copied into the state and drawn
 * from there. Nothing is fetched here, so the list is as recent as that profile.
 */
import { Component, createRef } from "react";
import { FlatList, StyleSheet } from "react-native";
import type { PatronOrder, PatronProfile } from "@/records/customers";
import { TabModal } from "@/ui/dialogs/TabModal";
import { SPACE } from "@/ui/sizes";
import { OrderRow } from "../OrderRow";

interface Props {
  /** The dialog stays: whoever shows the order takes it away. */
  onSelect: (order: PatronOrder) => void;
}

/** Every order of a patron. */
export class PatronOrdersModal extends Component<Props, { name: string; orders: PatronOrder[] }> {
  /**
   * The cast gives the empty array its element type; under strict checks it would otherwise be an
   * array of never.
   */
  override state = { name: "", orders: [] as PatronOrder[] };
  private readonly modal = createRef<TabModal>();

  /**
   * Both values are replaced on each opening, so a profile without orders shows an empty list
   * instead of the previous patron's.
   */
  open = ({ FULL_NAME, ORDERS }: PatronProfile) => {
    this.setState({ name: FULL_NAME || "Unnamed Patron", orders: ORDERS ?? [] });
    this.modal.current?.open();
  };

  override render() {
    const { name, orders } = this.state;
    return (
      <TabModal ref={this.modal} height={400} tabs={[{ label: `${name}'s Orders`, value: 0 }]}>
        <FlatList
          data={orders}
          keyExtractor={({ ID }) => String(ID)}
          style={styles.list}
          contentContainerStyle={styles.rows}
          renderItem={({ item }) => (
            <OrderRow
              number={item.ORDER_NUMBER}
              name={item.NAME}
              sent={item.DATE_SENT}
              place={item.LOCATION_NAME}
              total={item.TOTAL}
              onPress={() => this.props.onSelect(item)}
            />
          )}
        />
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({ list: { flex: 1 }, rows: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL } });
