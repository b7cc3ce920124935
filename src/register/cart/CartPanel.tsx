import type { NavigationProp } from "@react-navigation/native";
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { EmployeeTag } from "@/access/EmployeeTag";
import type { RegisterRoutes } from "@/records/routes";
import type { TicketDiscount } from "@/records/tickets";
import { isCartMarked } from "@/store/actions/cart/watchEmptyCart";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { RADIUS, SPACE } from "@/ui/sizes";
import EditMode from "../products/EditMode";
import ReaderConnect from "../ReaderConnect";
import CartActions from "./CartActions";
import CartEntries from "./CartEntries";
import CartHeader from "./CartHeader";
import RegisterTax from "./RegisterTax";

const NO_DISCOUNTS: TicketDiscount[] = [];

/** The cart shows the open ticket that it edits, or a new sale. */
const pick = (state: RootState) => {
  const { cart, tickets, menu } = state;
  const ticket = tickets.data.find(({ UNIQUE_ID }) => UNIQUE_ID === cart.ticket) ?? null;
  return {
    isEditing: cart.edit,
    isDiscounting: cart.discountMode,
    uniqueID: cart.ticket,
    ticket,
    items: ticket ? ticket.ITEMS : cart.items,
    discounts: (ticket ? ticket.DISCOUNTS : cart.discounts) ?? NO_DISCOUNTS,
    // What is to pay depends on them, too.
    isTaxed: cart.tax,
    orderTypes: menu.orderTypes,
    isMarked: isCartMarked(state),
  };
};

interface Props extends ReturnType<typeof pick>, WithActions {
  navigation: Pick<NavigationProp<RegisterRoutes>, "navigate">;
}

/** The ticket that is being rung up, beside the products. */
class CartPanel extends Component<Props> {
  override componentDidMount() {
    if (this.props.isMarked) this.props.actions.watchEmptyCart();
    if (this.props.uniqueID && !this.props.ticket) this.props.actions.leaveTicket();
  }

  /** A ticket that was there and is no longer has been paid or deleted elsewhere. One that has yet to arrive stays. */
  override componentDidUpdate({ ticket: before, isMarked }: Props) {
    const { uniqueID, ticket, actions } = this.props;
    if (this.props.isMarked && !isMarked) actions.watchEmptyCart();
    if (!before || ticket || before.UNIQUE_ID !== uniqueID) return;
    const isPaying = actions.isPaying(before);
    const isBeingPaid = actions.isBeingPaid(before); // checkout finds a merge, and says what becomes of the payment
    const heir = actions.leaveTicket(before);
    const hasLines = actions.fetchCartItems().length > 0;
    const rest = hasLines ? " What you have in the cart stays there, as a new sale." : "";
    const changes = before.savedItems ? " What you have changed is there, too." : "";
    const title = `${before.NAME} Was ${heir ? "Merged" : "Closed"}`;
    const text = heir
      ? `Another device has merged it into ${heir.NAME}.${changes}`
      : `Another device has closed or deleted this ticket.${rest}`;
    if (isPaying) actions.takeBackPayments(title, `${text} `);
    else if (!heir || !isBeingPaid) showAlert(title, text);
  }

  private readonly clearCart = () => this.end(this.props.actions.clearCart, "Deleted");
  private readonly closeTicket = () => this.end(this.props.actions.closeCartTicket, "Closed");

  private end(work: () => Promise<void>, what: string) {
    const title = `${this.props.ticket?.NAME ?? "The Ticket"} Was Not ${what}`; // the cart may hold another sale by then
    const text = 'The back office could not be reached, or refused it. The order is under "Saved tickets".';
    work().catch(() => showAlert(title, text));
  }

  override render() {
    return <View style={styles.panel}>{this.props.isEditing ? <EditMode /> : this.renderCart()}</View>;
  }

  private renderCart() {
    const { uniqueID, ticket, items, discounts, isDiscounting, navigation, actions } = this.props;
    const isTable = ticket?.TICKET_TYPE_TYPE === "TABLE";
    const isEmpty = items.length === 0 && discounts.length === 0;
    const { total, tax } = actions.fetchCartCharge();
    return (
      <>
        <CartHeader ticket={ticket} isTable={isTable} hasItems={items.length > 0} onClear={this.clearCart} />
        {isEmpty ? (
          <ReaderConnect isTable={isTable} isNewSale={uniqueID === null} />
        ) : (
          <>
            <CartEntries items={items} discounts={discounts} isUnsentOnly={isTable && !isDiscounting} />
            <View style={styles.footer}>
              {!isTable && <RegisterTax amount={tax} />}
              <CartActions
                ticket={ticket}
                hasTicket={uniqueID !== null}
                isTable={isTable}
                isDiscounting={isDiscounting}
                total={total}
                onCharged={() => navigation.navigate("Checkout")}
                onClose={this.closeTicket}
              />
              <EmployeeTag />
            </View>
          </>
        )}
      </>
    );
  }
}

const styles = StyleSheet.create({
  // With the margins 300, which a sheet over the products leaves free: else a line of what lies below shows beside it.
  panel: {
    width: 275,
    maxWidth: "38%",
    marginLeft: SPACE.M + 1,
    overflow: "hidden",
    borderRadius: RADIUS,
    backgroundColor: WHITE,
  },
  footer: { borderTopWidth: 1, borderColor: COLORS.BORDER },
});

export default setupReduxConnection(pick)(CartPanel);
