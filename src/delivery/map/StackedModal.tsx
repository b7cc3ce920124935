/*
 * Lists the orders behind one marker and passes on the one that is chosen. `open` keeps the orders
 * in state and shows the dialog, and a row that is opened goes through `choose` to the parent's
 * `showInList`.
 */
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { DeliveryOrder } from "@/records/delivery";
import { COLORS } from "@/ui/colors";
import { TabModal } from "@/ui/dialogs/TabModal";
import { SPACE } from "@/ui/sizes";
import { DeliveryItem } from "../dispatch/DeliveryItem";

/** Asks which of the orders at one address to open. */
export class StackedModal extends Component<{ showInList: (order: DeliveryOrder) => void }> {
  private readonly dialog = createRef<TabModal>();

  override state = { orders: [] as DeliveryOrder[] };

  /**
   * The list is the one handed over at opening: while the dialog is up, it doesn't follow changes
   * in the store.
   */
  open = (orders: DeliveryOrder[]) => {
    this.setState({ orders });
    this.dialog.current?.open();
  };

  /**
   * Closes first, so that the dialog no longer covers the list in which the order is then shown.
   */
  private readonly choose = (order: DeliveryOrder) => {
    this.dialog.current?.close();
    this.props.showInList(order);
  };

  override render() {
    return (
      <TabModal ref={this.dialog} height={400} tabs={[{ label: "Select Stacked Order", value: 0 }]}>
        {() => (
          <ScrollView>
            {this.state.orders.map((order) => (
              <View key={order.ID} style={styles.row}>
                <DeliveryItem item={order} hideSelect onOpen={this.choose} />
              </View>
            ))}
          </ScrollView>
        )}
      </TabModal>
    );
  }
}

const styles = StyleSheet.create({
  row: { height: 82, paddingHorizontal: SPACE.XL, borderBottomWidth: 1, borderColor: COLORS.BORDER },
});
