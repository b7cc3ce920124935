/*
 * Chooses the buttons under the cart and carries out what they do. A table gets a single button
 * that saves the ticket for the kitchen, with the total above it when discounts are being added.
 * Any other cart gets the button to charge or close, and above it two ways to save if it edits a
 * ticket. Charging goes through the chargeCart action and saving through saveCartTicket, and each
 * reports its own failure.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents } from "@/records/common";
import type { TicketRecord } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { Submission } from "@/ui/dialogs/Submission";
import { tellNotSaved } from "@/ui/dialogs/tellNotSaved";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { toDollars } from "@/values/money";
import { OutlinedSquare } from "./OutlinedSquare";

interface Props extends WithActions {
  /** The open ticket that the cart edits. */
  ticket: TicketRecord | null;
  /** It edits one, which may have yet to arrive. */
  hasTicket: boolean;
  isTable: boolean;
  /** A table's ticket shows everything on it, to take something off. */
  isDiscounting: boolean;
  /**
   * In cents, for the charge button only; the table's total is taken from the ticket itself.
   */
  total: Cents;
  /** The cart is in checkout. */
  onCharged: () => void;
  onClose: () => void;
}

/** How the sale goes on: paid, saved, or sent to the kitchen. */
class CartActions extends Component<Props> {
  /**
   * Its busy state drives the loading look of the charge button.
   */
  private readonly charging = new Submission(this);

  /**
   * Only a cart that edits a ticket is tracked as busy while checkout opens; a new sale calls
   * openCheckout directly.
   */
  private readonly charge = () =>
    this.props.hasTicket ? this.charging.during(this.openCheckout) : this.openCheckout();

  /**
   * There are three outcomes: a truthy result moves on through onCharged, a falsy one leaves the
   * cart as it is without a message, and a rejection shows the alert. Errors are caught here, so
   * callers need not handle them.
   */
  private readonly openCheckout = async () => {
    const { actions, onCharged } = this.props;
    try {
      if (await actions.chargeCart()) onCharged();
    } catch {
      showAlert("Could Not Open Checkout", "The ticket could not be loaded. Please try again.");
    }
  };

  private readonly saveTicket = () => this.save(true);
  private readonly saveWithoutSending = () => this.save(false);

  /**
   * The ticket is taken from the props before saving starts, so a failure is reported for the
   * ticket that was on screen at the press, even if the props have changed since. The kitchen flag
   * goes along with the report.
   */
  private save(isForKitchen: boolean) {
    const { ticket, actions } = this.props;
    actions.saveCartTicket({ isForKitchen }).catch((failure) => tellNotSaved(ticket, failure, isForKitchen));
  }

  override render() {
    const { hasTicket, isTable } = this.props;
    if (isTable) return <View style={styles.buttons}>{this.renderTable()}</View>;
    return (
      <View style={styles.buttons}>
        {hasTicket && (
          <View style={styles.row}>
            <TaveButton alt flex onPress={this.saveTicket} containerStyle={styles.button}>
              Save & Send
            </TaveButton>
            <OutlinedSquare icon="save" label="Save" onPress={this.saveWithoutSending} />
          </View>
        )}
        {this.renderButton()}
      </View>
    );
  }

  private renderTable() {
    const { ticket, isDiscounting } = this.props;
    // Both buttons call the same saveTicket, so adding discounts also saves with the kitchen flag
    // set.
    if (!isDiscounting) return <TaveButton onPress={this.saveTicket}>Send to Kitchen</TaveButton>;
    return (
      <>
        <MarlText dm style={styles.total}>{`Total: ${toDollars(ticket?.PAYMENT_INTENT.TOTAL)}`}</MarlText>
        <TaveButton onPress={this.saveTicket}>Add Discounts</TaveButton>
      </>
    );
  }

  private renderButton() {
    const { ticket, total } = this.props;
    // Closing needs both a payment above zero and a DATE_PAYED on every line. With 500 paid and
    // one of two lines still open, the button keeps charging. It also charges while the ticket is
    // null, so a ticket that has yet to arrive is not offered for closing. An empty ITEMS list
    // passes the second test, which leaves the payment to decide.
    const isPaid = ticket && ticket.PAYMENT_INTENT?.AMOUNT_PAYED > 0 && ticket.ITEMS.every((line) => line.DATE_PAYED);
    return (
      <TaveButton
        loading={this.charging.isBusy}
        onPress={isPaid ? this.props.onClose : this.charge}
        containerStyle={styles.button}
      >
        {isPaid ? "Close Ticket" : `Charge ${toDollars(total, true)}`}
      </TaveButton>
    );
  }
}

const styles = StyleSheet.create({
  buttons: { gap: SPACE.M, paddingHorizontal: SPACE.M, paddingTop: SPACE.S },
  row: { flexDirection: "row", gap: SPACE.M },
  button: { paddingHorizontal: SPACE.S },
  total: { fontSize: 20, fontWeight: "700", textAlign: "center", color: COLORS.TEXT_LIGHT_BLACK },
});

/**
 * Nothing is selected from the store: the state shown here comes from the parent's props, and the
 * connection is there for the actions.
 */
export default setupReduxConnection(() => ({}))(CartActions);
