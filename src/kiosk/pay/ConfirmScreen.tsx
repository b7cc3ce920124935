/*
 * Closes a finished order: it thanks the customer by name, offers a receipt and waits for Done.
 * There is no timer, so the order is ended and the kiosk returns to Home only by that button. The
 * receipt dialog depends on the ticket in the kiosk's state and is opened through a ref.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { ReceiptModal } from "@/orders/ticketView/ReceiptModal";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { SPACE } from "@/ui/sizes";
import { firstWord } from "../order";
import { column, Illustration, LargeButton, Panel, Subtitle, Title } from "../parts";
import { type KioskProps, resetTo } from "../stack";

/** Thanks the customer, and stays until they are done. */
class ConfirmScreen extends Component<KioskProps> {
  /**
   * Stays null while there is no ticket, as the dialog isn't mounted then; hence the optional call
   * at the button.
   */
  private readonly receiptModal = createRef<ReceiptModal>();

  private readonly finish = () => {
    this.props.actions.endKioskOrder();
    resetTo(this.props.navigation, "Home");
  };

  override render() {
    const { name, ticket } = this.props.kiosk;
    // An empty name is filtered out together with its comma: "Ann Lee" gives "Order Confirmed,
    // Ann!", and no name gives "Order Confirmed!".
    const thanks = ["Order Confirmed", firstWord(name)].filter(Boolean).join(", ");
    return (
      <Panel>
        <View style={styles.page}>
          <Title numberOfLines={2} style={styles.title}>{`${thanks}!`}</Title>
          <Subtitle>We’ll text you when your order is ready for pickup.</Subtitle>
          <Illustration source={require("../../../assets/images/kiosk/confirm.png")} />
          <LargeButton onPress={this.finish}>Done</LargeButton>
          <LargeButton alt onPress={() => this.receiptModal.current?.open()}>
            Email or Text Receipt
          </LargeButton>
        </View>
        {ticket && <ReceiptModal ref={this.receiptModal} isForCustomer ticket={ticket} />}
      </Panel>
    );
  }
}

const styles = StyleSheet.create({
  page: { ...column(720), flex: 1, gap: SPACE.M, paddingVertical: 48 },
  title: { fontSize: 44 },
});

export default setupReduxConnection(["kiosk"])(ConfirmScreen);
