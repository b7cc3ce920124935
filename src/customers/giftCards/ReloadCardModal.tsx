/*
 * Asks for an amount and turns it into a cart line that reloads the chosen gift card. The typed
 * text goes through decimalToDollars twice, first to be checked and then to become the price.
 * Nothing is charged here: the line carries the card's PAN_ID and LOGO into the cart, and the
 * opening is refused while pick finds a payment going on.
 */
import { Component, createRef } from "react";
import { register, wayOut } from "@/orders/ticketView/wayOut";
import { fetchGiftCardLineItem } from "@/pricing/lines";
import type { Cents } from "@/records/common";
import type { GiftCardRecord } from "@/records/customers";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { AmountModal } from "@/ui/dialogs/AmountModal";
import { showAlert } from "@/ui/dialogs/alerts";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { decimalToDollars } from "@/values/money";
import { toDetails } from "./giftCardForm";

/** A cart that the kitchen got when it was named has an id, too. */
const pick = ({ checkout, ticket }: RootState) => ({
  isPaying: checkout.step !== "TYPE" || (ticket.uniqueID !== null && !checkout.isFiredTicket),
});

/** Puts a reload of a gift card into the cart, where it is paid like anything else. */
class ReloadCardModal extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly modal = createRef<AmountModal>();

  open = (card: GiftCardRecord) => {
    if (this.props.isPaying) {
      return showAlert(
        "A Sale Is Being Paid",
        "Finish it at the register, or go back to its cart. Then reload the card.",
      );
    }
    this.modal.current?.open({
      title: "Reload Gift Card",
      label: "Reload Amount",
      placeholder: "$25.00",
      dollars: true,
      submitText: "Reload",
      // Gives false for a usable amount. A text that converts to 0 gets the message, so no line
      // without a price reaches addProduct.
      check: (text) => !decimalToDollars(text) && "Reload price is required",
      onSubmit: (text) => this.addProduct(card, decimalToDollars(text)),
    });
  };

  private addProduct({ PAN_ID, LOGO }: GiftCardRecord, price: Cents) {
    // toDetails drops empty values, so a card without a PAN_ID would give a line without a PAN
    // selection.
    const line = fetchGiftCardLineItem({ price, selections: toDetails({ PAN: PAN_ID }), quantity: 1, logo: LOGO });
    wayOut()(register("Cart"));
    // Not awaited: the way to the cart is already asked for, and a rejection ends in tellNotSent.
    this.props.actions.addCartLine(line).catch(tellNotSent);
  }

  override render() {
    return <AmountModal ref={this.modal} />;
  }
}

export default setupReduxConnection(pick)(ReloadCardModal);
