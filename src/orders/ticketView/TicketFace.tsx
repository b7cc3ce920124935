/*
 * Draws the cards of a ticket and runs what their buttons start, from refunds and captures to
 * reordering. It holds no copy of the ticket: records come in as props, and changes go up through
 * onChange or onCapture. The dialogs lie at the end of the tree and are opened through refs; their
 * answers carry each flow on. Flows that lead to the register first make sure that it is free,
 * then load the ticket there, and leave this screen last. Because questions and requests take
 * time, several of them read the props again after waiting.
 */
import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { UserPinModal } from "@/access/UserPinModal";
import { refusalCode } from "@/backoffice/transport";
import { locationSetting } from "@/records/settings";
import type { Payment, TicketRecord } from "@/records/tickets";
import { newTicketID } from "@/store/actions/tickets/queuedSales";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { DiscardNewOrder, hasNewOrder } from "@/tickets/DiscardNewOrder";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { type Message, NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { toDollars } from "@/values/money";
import { CaptureModal } from "../refunds/CaptureModal";
import { refundSteps } from "../refunds/refundSteps";
import { VoidModal } from "../refunds/VoidModal";
import { AdvancedInfo, DeliveryInfo, LoyaltyInfo, Notes, Prompts } from "./DetailSections";
import { EditTicketModal } from "./EditTicketModal";
import { Payments, Refunds } from "./MoneySections";
import { OrderInfo } from "./OrderInfo";
import { OrderStatus } from "./OrderStatus";
import { PrintButtons } from "./PrintButtons";
import { Products } from "./Products";
import { ReceiptModal } from "./ReceiptModal";
import { ButtonRow, RowButton } from "./Section";
import { StatusSection } from "./StatusSection";
import type { ShownTicket } from "./shownTicket";
import { TicketTitle } from "./TicketTitle";
import { isPaidBy, isToPay, linesInOrder } from "./ticketFacts";
import { register, wayOut } from "./wayOut";

/**
 * A sale counts as under way once it has a source or a stripePaymentIntent; either is enough to
 * keep other tickets away from the register.
 */
const pick = ({ shop, menu, layout, auth, cart, ticket, checkout }: RootState) => ({
  asksForPin: locationSetting(shop.settings, "PIN_PROTECT_REFUNDS") === "1",
  pointsWord: locationSetting(shop.settings, "LOYALTY_POINTS_VERBIAGE"),
  orderTypes: menu.orderTypes,
  otherPayments: menu.otherPayments,
  landscape: layout.landscape,
  account: auth.account?.ID,
  hasNewOrder: hasNewOrder({ cart }),
  isTakingMoney: ticket.sources.length > 0 || Boolean(checkout.stripePaymentIntent),
});

interface Props extends ReturnType<typeof pick>, ShownTicket {
  /** Turns to the lines that can be refunded. */
  onRefund: (pin?: string) => void;
  /**
   * CaptureModal gets this in place of onChange, so that the host can tell a capture from other
   * changes.
   */
  onCapture: (ticket: TicketRecord) => void;
}

/** All that is known of a ticket, a card a subject, and what its buttons set going. */
class TicketFace extends Component<Props> {
  private readonly pin = createRef<UserPinModal>();
  private readonly confirmDiscard = createRef<ConfirmModal>();
  private readonly confirmCancel = createRef<ConfirmModal>();
  private readonly confirmReorder = createRef<ConfirmModal>();
  private readonly receiptModal = createRef<ReceiptModal>();
  private readonly editModal = createRef<EditTicketModal>();
  private readonly voidModal = createRef<VoidModal>();
  private readonly captureModal = createRef<CaptureModal>();
  /**
   * One for each kind of work, as their busy marks belong to different buttons: paying to the one
   * for refunds and paying off, reopening to "Add Items", reordering to the products card.
   */
  private readonly paying = new Submission(this);
  private readonly reopening = new Submission(this);
  private readonly reordering = new Submission(this);
  /** Through every try: a reply that got lost makes no second order. */
  private reorderID = newTicketID();

  /** Whoever has gone on to something else keeps the cart and the screen that they have. */
  override componentWillUnmount() {
    for (const work of [this.paying, this.reopening, this.reordering]) work.abandon();
  }

  /**
   * Where no PIN is asked for, the action runs at once and without one, so every action has to
   * cope with an undefined pin. Otherwise it is left to the PIN dialog, which calls it once the
   * permission is given.
   */
  private withPermission(action: (pin?: string) => void) {
    if (!this.props.asksForPin) return action();
    this.pin.current?.open(action, ["REFUNDS_FULL", "SALES_FULL"], "You do not have permission to give refunds.");
  }

  private readonly refund = () => this.withPermission(this.props.onRefund);
  private readonly void = () => this.withPermission((pin) => this.voidModal.current?.open(pin));
  private readonly capture = (payment: Payment) => this.captureModal.current?.open(payment);

  private readonly cancelPayment = () =>
    this.withPermission(async (EMPLOYEE_PIN) => {
      // Not awaited, so the question opens at once. What the refresh finds arrives as a new ticket
      // prop while the question stands.
      this.props.refresh();
      if (!(await this.confirmCancel.current?.open())) return;
      // Read after the answer and not before, or a capture that came in meanwhile would be missed.
      // Without one, the whole AMOUNT_PAYED is given back.
      const { AMOUNT_PAYED, DATE_CAPTURED } = this.props.ticket.PAYMENT_INTENT;
      if (DATE_CAPTURED) showAlert("Payment Captured", "It has been captured meanwhile, and can only be refunded.");
      else this.paying.run(refundSteps(this.props, { AMOUNT: AMOUNT_PAYED }, { EMPLOYEE_PIN }));
    });

  /** Another ticket would take the place of a sale that is half paid, and its payments would be forgotten. */
  private async isRegisterFree() {
    const { isTakingMoney, hasNewOrder } = this.props;
    if (isTakingMoney) showAlert("Checkout in Progress", "Please finish the sale in checkout first.");
    // A sale under way is a plain no. Otherwise an empty cart is free at once, and one with a new
    // order only when discarding it is agreed to. A missing dialog gives undefined, which callers
    // take for a no.
    return !isTakingMoney && (!hasNewOrder || this.confirmDiscard.current?.open());
  }

  /**
   * Two requests in a row: the first fetches the ticket as it is now, and charge, run with its
   * answer, makes the second. The screen changes only when that one reports an open checkout.
   */
  private readonly goToCheckout = async () => {
    const leaveFor = wayOut();
    if (!(await this.isRegisterFree())) return;
    const { ticket, actions, onChange } = this.props;
    const failed: Message = ["Could Not Open Checkout", "The ticket could not be loaded. Please try again."];
    const charge = async (now: TicketRecord) => {
      // The fetched record decides, as the one on screen may be out of date. It is laid over the
      // shown one for the host, so the page then drops its "Pay off" button.
      if (!isToPay(now)) {
        onChange({ ...ticket, ...now });
        return showAlert("Nothing to Pay", "This ticket has been paid or voided meanwhile.");
      }
      // Has to succeed first: chargeCart isn't told here which ticket it is for.
      if (!actions.resumeTicket(now)) return;
      await this.paying.run({
        send: actions.chargeCart,
        // A falsy answer is not treated as a failure; the page simply stays.
        done: (isOpen) => isOpen && leaveFor(register("Checkout")),
        failed,
      });
    };
    this.paying.run({ send: () => actions.fetchCurrentTicket(ticket), done: charge, failed });
  };

  private readonly addItems = async () => {
    const { ticket, actions } = this.props;
    const done = this.sellOn();
    const obstacle = obstacleToAdding(ticket);
    // The button is merely coloured as unavailable and can still be pressed, so that the reason
    // can be told here.
    if (obstacle) return showAlert(NOT_ADDED, obstacle);
    if (!(await this.isRegisterFree())) return;
    this.reopening.run({
      send: () => actions.reopenTicket(ticket),
      done,
      // The back office can refuse for a billing account that the shown ticket doesn't reveal.
      // That gets the same words as the check made before sending.
      failed: (failure) => [
        NOT_ADDED,
        refusalCode(failure) === "BILLING_ACCOUNT_OPEN"
          ? ON_ACCOUNT
          : "Oops! Something went wrong while attempting to add items.",
      ],
    });
  };

  private readonly reorder = async () => {
    const done = this.sellOn();
    // The second question is asked only after the first went well, so nobody confirms an order
    // that the register can't take.
    if (!(await this.isRegisterFree()) || !(await this.confirmReorder.current?.open())) return;
    // Taken after both questions, so the lines ordered are those of the ticket as it stands by
    // then.
    const { ticket, actions } = this.props;
    this.reordering.run({
      send: () => actions.reorderTicket(this.reorderID, ticket, linesInOrder(ticket)),
      done: (made) => {
        // Changes only once an order has been made. If it stayed, ordering the same ticket again
        // on purpose would look like a repeat of this request.
        this.reorderID = newTicketID();
        done(made);
      },
      failed: ["Not Ordered Again", NOT_REACHED],
    });
  };

  /** What takes an open ticket to the register. */
  private sellOn() {
    // Both callers call sellOn before they wait for anything, and the function it returns runs
    // when their request is done.
    const leaveFor = wayOut();
    return (ticket: TicketRecord) => {
      if (!this.props.actions.resumeTicket(ticket)) return;
      // Follows resumeTicket because it names no ticket itself. It isn't awaited: the register
      // opens right away, and a failure is told on its own.
      this.props.actions.removeDiscounts().catch(tellNotSent);
      leaveFor(register("Cart"));
    };
  }

  override render() {
    const { ticket, onChange, refresh, actions, landscape, otherPayments, orderTypes, pointsWord } = this.props;
    // CaptureModal is given these as well, but its own onChange comes after the spread and wins.
    const shown = { ticket, onChange, refresh, actions };
    // Payments and Refunds share these, so paying off can start from either card as well as from
    // the button at the top.
    const money = { ticket, landscape, onPayOff: this.goToCheckout };
    return (
      <>
        <TicketTitle ticket={ticket} />
        <OrderStatus order={ticket} />
        <OrderInfo ticket={ticket} landscape={landscape} onEdit={() => this.editModal.current?.open()}>
          <ButtonRow>
            {this.renderRefundButton()}
            <RowButton alt onPress={() => this.receiptModal.current?.open()}>
              Send Receipt
            </RowButton>
          </ButtonRow>
          <PrintButtons ticket={ticket} />
        </OrderInfo>
        <StatusSection ticket={ticket} landscape={landscape} onChange={onChange} />
        <Notes ticket={ticket} />
        <Prompts ticket={ticket} />
        <Payments {...money} otherPayments={otherPayments} onVoid={this.void} onCapture={this.capture} />
        <Refunds {...money} />
        <DeliveryInfo ticket={ticket} />
        <Products ticket={ticket} isReordering={this.reordering.isBusy} onReorder={this.reorder}>
          <ButtonRow>
            <RowButton
              loading={this.reopening.isBusy}
              onPress={this.addItems}
              containerStyle={obstacleToAdding(ticket) !== null && styles.unavailable}
            >
              Add Items
            </RowButton>
          </ButtonRow>
        </Products>
        <LoyaltyInfo ticket={ticket} word={landscape ? pointsWord : null} />
        <AdvancedInfo ticket={ticket} landscape={landscape} account={this.props.account} />

        <ReceiptModal ref={this.receiptModal} ticket={ticket} />
        <EditTicketModal ref={this.editModal} {...shown} orderTypes={orderTypes} />
        <VoidModal ref={this.voidModal} {...shown} />
        <CaptureModal ref={this.captureModal} {...shown} onChange={this.props.onCapture} />
        <UserPinModal ref={this.pin} />
        <DiscardNewOrder ref={this.confirmDiscard} />
        <ConfirmModal ref={this.confirmCancel} title="Are you sure you want to cancel this payment?" />
        <ConfirmModal
          ref={this.confirmReorder}
          hideLogo
          title="Order Ticket Again"
          message="Would you like to order this ticket again? This will bring you to the register screen."
        />
      </>
    );
  }

  /**
   * The order of the checks counts, from unpaid to paid in full. With 514 paid and captured, 0
   * refunded gives "Refund", 200 gives a "Refunded" button that still opens the rest, and 514
   * gives a grayed one.
   */
  private renderRefundButton() {
    const { ticket } = this.props;
    const { DATE_PAYED, DATE_CAPTURED, AMOUNT_PAYED, AMOUNT_REFUNDED } = ticket.PAYMENT_INTENT;
    const refunded = toDollars(AMOUNT_REFUNDED, true);
    // Leaving out onPress is what grays the button and makes a press do nothing.
    const button = (label: string, onPress?: () => void) => (
      <RowButton grayed={!onPress} loading={this.paying.isBusy} onPress={() => onPress?.()}>
        {label}
      </RowButton>
    );
    if (isToPay(ticket)) return button("Pay off", this.goToCheckout);
    if (!DATE_PAYED && !AMOUNT_PAYED) return null; // voided before anything was paid
    if (AMOUNT_REFUNDED === AMOUNT_PAYED) return button(`Refunded ${refunded}`);
    if (AMOUNT_REFUNDED > 0) return button(`Refunded (${refunded})`, this.refund);
    // Money that was captured can be refunded, in part too; before that, the payment is cancelled
    // as a whole.
    return DATE_CAPTURED ? button("Refund", this.refund) : button("Cancel Payment", this.cancelPayment);
  }
}

const NOT_ADDED = "Can't Add Items";
const ON_ACCOUNT = "Add items is not supported for tickets paid for with a billing account.";

/**
 * Null means that items can be added. The button's colour and the alert both come from here, so
 * they agree. A ticket with both obstacles gets the text about the billing account, which is
 * checked first.
 */
function obstacleToAdding(ticket: TicketRecord): string | null {
  if (isPaidBy(ticket, "BILLING")) return ON_ACCOUNT;
  if (!ticket.PAYMENT_INTENT.PRE_AUTHORIZATION_ID) return null;
  return "Add items is not supported for tickets paid for with pre-authorized cards.";
}

const styles = StyleSheet.create({
  unavailable: { borderColor: COLORS.BUTTON_DISABLED, backgroundColor: COLORS.BUTTON_DISABLED },
});

export default setupReduxConnection(pick)(TicketFace);
