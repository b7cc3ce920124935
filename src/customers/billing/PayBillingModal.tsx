/*
 * Takes a payment for chosen tickets of a house account and hands it to a `Payoff`, which
 * remembers between tries what was charged and whether the end is still open. `submit` checks the
 * form, asks what has to be asked and passes the outcome to `tell`. Closing or unmounting calls
 * `giveUp`, which settles an unfinished payment and tells how it ended. Both go through `enqueue`,
 * so a closing waits for the payment before it. Once a card is charged but not recorded, the form
 * shrinks to a button that records that charge.
 */
import type { FormikProps } from "formik";
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { ConfirmCashModal } from "@/checkout/dialogs/ConfirmCashModal";
import { KeyedCardFields, NO_CARD, toRawCard } from "@/checkout/KeyedCardFields";
import { openCashDrawer } from "@/devices/printing/print";
import { alertStripeCardError } from "@/devices/readers/alertStripeCardError";
import { wayOut } from "@/orders/ticketView/wayOut";
import { systemAlert } from "@/platform/alert";
import type { BillingAccount } from "@/records/customers";
import { confirmTip } from "@/store/actions/checkout/tips/confirmTip";
import { confirmAlert } from "@/store/confirmAlert";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { TabModal } from "@/ui/dialogs/TabModal";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveForm } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { toggled } from "@/values/lists";
import { decimalToDollars, toDollars } from "@/values/money";
import { OrderRow } from "../OrderRow";
import { type Outcome, Payoff, type Tender, totalOf } from "./Payoff";

const pick = ({ shop }: RootState) => ({ locationID: shop.location?.ID });

interface Props extends ReturnType<typeof pick>, WithActions {
  bill: BillingAccount;
}

interface State {
  /** The `ID`s of those that were chosen, in that order. Some may have been paid elsewhere since. */
  tickets: number[];
  /**
   * For drawing only. `submit` and `giveUp` ask `jobs`, which changes at once, while a state
   * update may come later.
   */
  isBusy: boolean;
}

const [CARD, CHECK, CASH] = [0, 1, 2];
const TABS = [
  { label: "Manual Card", value: CARD },
  { label: "Check", value: CHECK },
  { label: "Cash", value: CASH },
];
const EMPTY = { ...NO_CARD, tip: "", check: "" };
type Values = typeof EMPTY;

/** So many tickets fit above the tab's fields. Of more, half a row at the end tells that the list goes on. */
const FITTING: Record<number, number> = { [CARD]: 3, [CHECK]: 6 };
const ROW_HEIGHT = 59;
/**
 * Eight tickets above the check field get (6 - 0.5) * 59 = 324.5 of height, so the sixth row is
 * cut in half. Cash has no entry in `FITTING`; `fitting` then equals the number of tickets, and no
 * limit is set.
 */
const roomFor = (tickets: number, fitting = tickets) =>
  tickets > fitting && { maxHeight: (fitting - 0.5) * ROW_HEIGHT };

const CARD_FIELDS = [
  ["card", "Enter Card Number", "Please enter card number to continue with payment process."],
  ["expiry", "Enter Card Expiry", "Please enter card expiry to continue with payment process."],
  ["cvc", "Enter Card CVC", "Please enter card cvc to continue with payment process."],
] as const;

/** Pays off some or all of a house account's tickets: by keyed card, by check or in cash. */
class PayBillingModal extends Component<Props, State> {
  override state: State = { tickets: [], isBusy: false };
  private readonly modal = createRef<TabModal>();
  private readonly drawer = createRef<ConfirmCashModal>();
  /**
   * One for the life of the component, and not one per try: the next try has to know of a charge
   * that the last one left behind.
   */
  private readonly payoff = new Payoff(this.props.actions, this.props.locationID);
  /** The payment under way, and after it the closing that was asked for meanwhile. */
  private work: Promise<unknown> = Promise.resolve();
  /**
   * Jobs that run or wait. It is 2 while a payment runs and the closing is queued behind it.
   */
  private jobs = 0;

  override componentWillUnmount() {
    this.giveUp();
  }

  /**
   * Starts with every ticket of the account chosen.
   */
  open = () => {
    this.setState({ tickets: (this.props.bill.TICKETS ?? []).map(({ ID }) => ID) });
    this.modal.current?.open();
  };

  /**
   * Leaves out tickets that the account no longer has, while the state keeps their IDs. Use this
   * for anything that is paid or added up, not `state.tickets`.
   */
  private get chosen() {
    return this.state.tickets.filter((id) => this.props.bill.TICKETS?.some(({ ID }) => ID === id));
  }

  private toggle(id: number) {
    this.setState(({ tickets }) => ({
      tickets: toggled(tickets, id),
    }));
  }

  /**
   * Runs the jobs one after the other. With a payment and a closing queued, the end of the first
   * takes `jobs` from 2 to 1 and the button stays busy; the second takes it to 0 and frees it.
   */
  private enqueue(job: () => Promise<void>) {
    this.jobs++;
    this.setState({ isBusy: true });
    this.work = this.work.then(job).finally(() => this.setState({ isBusy: --this.jobs > 0 }));
  }

  private readonly submit = (values: Values) => {
    // A second press must not queue another payment behind the first.
    if (this.jobs > 0) return;
    const tab = this.modal.current?.getTab();
    // The card was charged by an earlier try, so this one only records that. Tickets, card fields,
    // tip and cash are then not asked about again.
    const isRecording = this.payoff.charged !== null;
    if (!isRecording && this.chosen.length === 0) {
      // Its tickets may have left the list because the last try did arrive.
      return this.payoff.isOpen ? this.close() : systemAlert("No Tickets Selected", "Please select a ticket to pay.");
    }
    // Finds the first empty field in the order of `CARD_FIELDS`, so one alert comes at a time. On
    // the other tabs this is false.
    const missing = tab === CARD && !isRecording && CARD_FIELDS.find(([field]) => !values[field]);
    if (missing) return systemAlert(missing[1], missing[2]);

    const { bill } = this.props;
    // Taken at the press, so that a list that changes during the questions below doesn't change
    // what is paid.
    const tickets = this.chosen;
    this.enqueue(async () => {
      // Each question comes before the payment, and a no ends the job with nothing sent.
      if (tab === CASH && !isRecording && !(await this.mayTakeCash())) return;
      // Cash and checks carry no tip, and that of an earlier charge is already part of its amount.
      const tip = tab === CARD && !isRecording ? decimalToDollars(values.tip) : 0;
      if (!(await confirmTip(tip, totalOf(bill, tickets)))) return;
      this.tell(await this.payoff.pay(bill, tickets, toTender(tab, values)));
    });
  };

  /**
   * Gets a yes only if the cashier neither leaves to set up the drawer nor turns down the second
   * question. The drawer opens after both, so a no leaves it shut.
   */
  private async mayTakeCash(): Promise<boolean> {
    const leaveFor = wayOut();
    // The dialog is told whether a drawer is open, and answers true if the cashier wants to set
    // one up first.
    const setsUp = await this.drawer.current?.open(await this.props.actions.hasOpenDrawer());
    if (setsUp) leaveFor({ screen: "Cash" });
    if (setsUp || !(await confirmCash())) return false;
    // Not waited for: a drawer that doesn't open must not hold up or fail the payment.
    openCashDrawer().catch(ignore); // there is still the key
    return true;
  }

  private readonly close = () => this.modal.current?.close();

  /**
   * Only "paid" closes the modal. After other outcomes it stays, so that the cashier can try again
   * and the `Payoff` can go on from where it stopped.
   */
  private tell(outcome: Outcome) {
    switch (outcome.is) {
      case "paid":
        // Closing leads to `giveUp` while this job still counts. That queues one more, which finds
        // nothing open and ends.
        this.close();
        return this.props.actions.refreshBillingAccount(this.props.bill);
      case "wrong card":
        return showAlert("Card Error", outcome.message);
      case "declined":
        return alertStripeCardError(outcome.error);
      case "maybe charged":
        return systemAlert(
          "No Answer",
          `The card may have been charged ${toDollars(outcome.amount, true)}. Please check that before you charge it again.`,
        );
      case "paid elsewhere":
        return tellPaidElsewhere(this.props.bill);
      // Takes in "not recorded" and "unknown" among others. Neither is final: the next press
      // records the charge or looks on the account first.
      default:
        return systemAlert(
          "Process Error",
          "An error occurred when checking out, please reach out to Tavero support for help!",
        );
    }
  }

  /**
   * Runs when the modal has closed and again on unmounting. Its results come as system alerts,
   * since the modal may no longer be there to show them.
   */
  private readonly giveUp = () => {
    // With nothing running and nothing open there is nothing to settle. A running payment does
    // queue a job, because its end isn't known yet.
    if (this.jobs === 0 && !this.payoff.isOpen) return;
    // Taken now, because the job may run after the component has gone.
    const { bill, actions } = this.props;
    this.enqueue(async () => {
      // Asked again here: the payment ahead in the queue may have ended well meanwhile.
      if (!this.payoff.isOpen) return;
      // Read before the giving up below, so that the messages can still name the amount.
      const { charged } = this.payoff;
      // Goes into a message only where there was a charge; for cash and checks the text isn't
      // used.
      const charge = `The card's charge of ${toDollars(charged, true)}`;
      // If the account turns out to have the payment, it counts as paid after all. If nobody can
      // tell, a charge is left standing. If the account lacks it, a charge is cancelled, and
      // without a charge nothing is said.
      const { is } = await this.payoff.giveUp(bill);
      if (is === "paid") {
        actions.refreshBillingAccount(bill);
        systemAlert("Payment Recorded", `The payment has reached the account of ${bill.NAME} after all.`);
      } else if (is === "paid elsewhere") tellPaidElsewhere(bill);
      else if (is === "unknown") {
        // A check or cash leaves this empty, and the message begins with the request to look at
        // the account.
        const stands = charged ? `${charge} stands. ` : "";
        systemAlert(
          "Payment Not Confirmed",
          `${stands}Please check the account of ${bill.NAME} before you take the payment again.`,
        );
      } else if (charged)
        systemAlert("Charge Cancelled", `${charge} is being cancelled. The tickets of ${bill.NAME} are not paid.`);
    });
  };

  override render() {
    return (
      <>
        <TabModal ref={this.modal} height={720} tabs={TABS} onClosed={this.giveUp}>
          {(tab) => (
            <TaveForm flex values={EMPTY} onSubmit={this.submit}>
              {({ handleSubmit, options }) => this.renderForm(tab, options, handleSubmit)}
            </TaveForm>
          )}
        </TabModal>
        <ConfirmCashModal ref={this.drawer} />
      </>
    );
  }

  private renderForm(tab: number, options: FormikProps<Values>, submit: () => void) {
    const { bill } = this.props;
    const { chosen } = this;
    const { isBusy } = this.state;
    // Null while busy, so the notice about an unrecorded charge and the shorter form wait until
    // the try has ended.
    const charged = isBusy ? null : this.payoff.charged;
    const tip = tab === CARD ? decimalToDollars(options.values.tip) : 0;
    // Tickets of 13696 and a tip of 150 make $138.46 on the button. Once a card is charged its own
    // amount counts, even if the chosen tickets have changed since. This reads `payoff.charged`
    // itself, so the sum holds during the payment too.
    const amount = this.payoff.charged ?? totalOf(bill, chosen) + tip;
    const tickets = bill.TICKETS ?? [];
    return (
      <>
        <KeyboardScrollView contentContainerStyle={styles.content}>
          <TaveText role="heading">Select Tickets to Pay</TaveText>
          <ScrollView nestedScrollEnabled style={charged === null && roomFor(tickets.length, FITTING[tab])}>
            {tickets.map(({ ID, TICKET_NUMBER, NAME, DATE_SENT, DATE_CREATED, PAYMENT_INTENT }) => (
              <OrderRow
                key={ID}
                role="checkbox"
                aria-checked={chosen.includes(ID)}
                disabled={isBusy || charged !== null}
                mark={
                  <Icon
                    name={chosen.includes(ID) ? "dot-circle" : "circle"}
                    solid={chosen.includes(ID)}
                    size={22}
                    color={COLORS.ACCENT}
                  />
                }
                number={TICKET_NUMBER}
                name={NAME}
                sent={DATE_SENT ?? DATE_CREATED}
                total={PAYMENT_INTENT.TOTAL}
                onPress={() => this.toggle(ID)}
              />
            ))}
          </ScrollView>
          {charged === null && this.renderFields(tab, options)}
        </KeyboardScrollView>
        <View style={styles.footer}>
          {charged !== null && (
            <TaveText role="alert" style={styles.charged}>
              The card was charged, but the account doesn't have the payment yet. "Pay Balance" records it without
              charging again.
            </TaveText>
          )}
          <TaveButton loading={isBusy} grayed={chosen.length === 0 && charged === null} onPress={submit}>
            {`Pay Balance (${toDollars(amount, true)})`}
          </TaveButton>
        </View>
      </>
    );
  }

  /**
   * Not called once a charge waits to be recorded, so no card can be typed in for it again.
   */
  private renderFields(tab: number, options: FormikProps<Values>) {
    if (tab === CASH) return null;
    if (tab === CHECK) {
      return (
        <ModalText
          name="check"
          options={options}
          label="Check Number (optional)"
          placeholder="1234"
          keyboardType="number-pad"
        />
      );
    }
    return (
      <View style={styles.card}>
        <KeyedCardFields options={options} />
        <ModalText
          dollars
          name="tip"
          options={options}
          label="Enter Tip"
          placeholder="$0.00"
          containerStyle={styles.tip}
        />
      </View>
    );
  }
}

/**
 * Carries over just what the tab needs: a number typed under "Check" never goes out with cash. An
 * empty check number is allowed and sent as empty text.
 */
function toTender(tab: number | undefined, values: Values): Tender {
  if (tab === CARD) return { type: "CARD", card: toRawCard(values), tip: decimalToDollars(values.tip) };
  return tab === CHECK ? { type: "CHECK", number: values.check } : { type: "CASH" };
}

/**
 * A rejected dialog counts as a no, so `mayTakeCash` gets a plain true or false.
 */
const confirmCash = () =>
  confirmAlert(
    "Paying off a billing account with cash.",
    "Are you sure that you would like to pay off this billing account with cash?",
  ).catch(() => false);

const tellPaidElsewhere = ({ NAME }: BillingAccount) =>
  systemAlert(
    "Paid on Another Device",
    `Some of the tickets of ${NAME} were paid meanwhile. This payment was not taken: please give back any cash or check.`,
  );

const styles = StyleSheet.create({
  content: { paddingHorizontal: SPACE.XL, paddingBottom: 2 },
  card: { marginTop: -SPACE.L },
  tip: { marginTop: SPACE.M },
  footer: { gap: SPACE.M, paddingHorizontal: SPACE.XL, paddingTop: SPACE.M, paddingBottom: SPACE.L },
  charged: { fontSize: 18, fontWeight: "500", color: COLORS.TICKET_BACK },
});

export default setupReduxConnection(pick)(PayBillingModal);
