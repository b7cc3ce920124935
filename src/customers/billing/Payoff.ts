import { type BillingPayload, type BillingSource, recordPayment } from "@/backoffice/billing";
import { createCardToken, mayBeCharged } from "@/backoffice/cardProcessor";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { ProcessorPaymentIntent, RawCard } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { BillingAccount, BillingPaymentDetail } from "@/records/customers";
import type { Payment } from "@/records/tickets";
import { noteOf } from "@/store/actions/checkout/journal/notices";
import type { WithActions } from "@/store/setupReduxConnection";
import { randomSecureString } from "@/values/ids";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";

export type Tender = { type: "CARD"; card: RawCard; tip: Cents } | { type: "CHECK"; number: string } | { type: "CASH" };

/** What came of it. The `error` is the card processor's. */
export type Outcome =
  | { is: "paid" }
  /** Another device was first with some of the tickets. Nothing was taken here. */
  | { is: "paid elsewhere" }
  | { is: "not recorded" }
  /** The account can't be read, so nothing is sent again. */
  | { is: "unknown" }
  | { is: "wrong card"; message: string }
  | { is: "declined"; error: unknown }
  | { is: "maybe charged"; amount: Cents };

/** A payment that was sent to be recorded, and that the account isn't known to have. */
interface Attempt {
  payload: BillingPayload;
  charge?: ProcessorPaymentIntent;
  /** The `ID`s of the payments that the account had before. */
  earlier: number[];
  isRefused?: boolean;
}

const newSale = () => `payoff_${randomSecureString()}`;

type Actions = Pick<WithActions["actions"], "loadBillingAccount" | "leaveSale" | "cancelIntent" | "noteSale">;

/**
 * Pays tickets of one house account, through any number of failures, at most once. A card is charged first and recorded
 * afterwards: its charge is kept until the account has it, or is cancelled. One call at a time.
 */
export class Payoff {
  private attempt: Attempt | null = null;
  /** Under which the device remembers the last payment. */
  private sale = "";

  constructor(
    private readonly actions: Actions,
    private readonly locationID: number | undefined,
  ) {}

  /** What a card was charged that is still to be recorded. */
  get charged(): Cents | null {
    return this.attempt?.charge ? this.attempt.payload.SOURCES[0].AMOUNT : null;
  }

  /** Whether a payment was sent of which nobody knows yet what became of it. */
  get isOpen(): boolean {
    return this.attempt !== null;
  }

  /** While a card is `charged`, that is recorded, whatever else is asked for. */
  async pay(account: BillingAccount, tickets: number[], tender: Tender): Promise<Outcome> {
    if (this.attempt) {
      const outcome = await this.check(account, this.attempt);
      if (outcome.is !== "not recorded") return outcome;
      if (this.attempt.charge) return this.record(account, this.attempt);
      this.end(outcome);
    }
    // Another register may have been paid while the cashier was asked.
    const now = await this.actions.loadBillingAccount(account).catch(() => account);
    if (owedOf(now, tickets).length < tickets.length) return { is: "paid elsewhere" };
    const earlier = (now.PAYMENTS ?? []).map(({ ID }) => ID);
    const total = totalOf(account, tickets);
    const send = (source: BillingSource, charge?: ProcessorPaymentIntent) =>
      this.record(account, { payload: { TICKETS: tickets, SOURCES: [source] }, charge, earlier });
    if (tender.type !== "CARD") {
      await this.noteHandedOver(account, total, tender.type === "CASH" ? "in cash" : "by check");
      return send({ TYPE: tender.type, AMOUNT: total, CONTENT: tender.type === "CHECK" ? tender.number : "" });
    }
    const AMOUNT = total + tender.tip;
    const result = await this.charge(account, tender.card, AMOUNT);
    if (!("charge" in result)) return result;
    return send({ TYPE: "CARD_NOT_PRESENT", AMOUNT, AMOUNT_TIP: tender.tip, CONTENT: result.charge.id }, result.charge);
  }

  /** Nobody tries again. A charge that the account doesn't have is cancelled; one of which nobody knows stands. */
  async giveUp(account: BillingAccount): Promise<Outcome> {
    const { attempt } = this;
    if (!attempt) return { is: "not recorded" };
    const outcome = await this.check(account, attempt);
    if (outcome.is !== "not recorded" || (await this.cancel(attempt)) !== "succeeded") return this.end(outcome);
    // The money is taken: for the account, which was just about to get it, or with the charge already.
    const now = await this.check(account, attempt);
    return this.end(now.is === "paid" ? now : { is: "unknown" });
  }

  private async charge(
    account: BillingAccount,
    card: RawCard,
    AMOUNT: Cents,
  ): Promise<Outcome | { charge: ProcessorPaymentIntent }> {
    const LOCATION_ID = this.locationID;
    let isSent = false;
    try {
      const { token, error } = await createCardToken(card);
      if (error) return { is: "wrong card", message: error.message };
      await this.noteHandedOver(account, AMOUNT, "by card");
      isSent = true;
      const body = { CONFIRM: true, LOCATION_ID, AMOUNT, CARD: { token: token.id } };
      return { charge: await request<ProcessorPaymentIntent>("terminal/checkout/manual/confirm", "POST", body) };
    } catch (failure) {
      logException("POS_TERMINAL_CHECKOUT_MANUAL", failure, LOG_SEVERITY.error, { LOCATION_ID, AMOUNT });
      if (isSent) this.forget();
      const { error } = failure as { error?: unknown };
      return isSent && mayBeCharged(failure) ? { is: "maybe charged", amount: AMOUNT } : { is: "declined", error };
    }
  }

  private async record(account: BillingAccount, attempt: Attempt): Promise<Outcome> {
    this.attempt = attempt;
    try {
      await recordPayment(account.UNIQUE_ID, attempt.payload);
      return this.end({ is: "paid" });
    } catch (failure) {
      logException("PAYOFF_BILLING_ERROR", failure, LOG_SEVERITY.fatal, { billingPayload: attempt.payload });
      // Also after a refusal: a request that arrived twice is done, and then refused.
      attempt.isRefused = isRefusal(failure);
      return this.check(account, attempt);
    }
  }

  /** What the cashier reads after a restart: with the app ends what it knows of the payment. */
  private noteHandedOver({ NAME }: BillingAccount, amount: Cents, way: string): Promise<void> {
    this.sale = newSale();
    const text = `Check whether it has got the ${toDollars(amount, true)} ${way} before you take them again.`;
    return this.actions.noteSale(this.sale, { notice: noteOf({ account: NAME }, "Payment Not Confirmed", text) });
  }

  private forget(): void {
    this.actions.noteSale(this.sale, { notice: null });
    this.actions.leaveSale(this.sale);
  }

  /** Reads from the account what became of the attempt. */
  private async check(account: BillingAccount, attempt: Attempt): Promise<Outcome> {
    const now = await this.actions.loadBillingAccount(account).catch(() => null);
    if (!now) return { is: "unknown" };
    const owed = owedOf(now, attempt.payload.TICKETS);
    if (owed.length === attempt.payload.TICKETS.length) return { is: "not recorded" };
    // Another register's cash looks like this one's, and both would keep it.
    const isOthers = attempt.isRefused && !attempt.payload.SOURCES[0].CONTENT;
    if (owed.length === 0 && !isOthers && hasPayment(now, attempt)) return this.end({ is: "paid" });
    await this.cancel(attempt);
    return this.end({ is: "paid elsewhere" });
  }

  /** A cancellation that fails is kept, and tried again by itself. */
  private cancel = async ({ charge }: Attempt) => charge && this.actions.cancelIntent(charge).catch(() => null);

  private end(outcome: Outcome): Outcome {
    this.forget();
    this.attempt = null;
    return outcome;
  }
}

export const totalOf = ({ TICKETS }: BillingAccount, ids: number[]): Cents =>
  sumOf(TICKETS ?? [], ({ ID, PAYMENT_INTENT }) => (ids.includes(ID) ? PAYMENT_INTENT.TOTAL : 0));

const owedOf = ({ TICKETS }: BillingAccount, ids: number[]) => ids.filter((id) => TICKETS?.some(({ ID }) => ID === id));

/** Whether one of the account's new payments can be the attempt's. One that doesn't name its tender can. */
function hasPayment({ PAYMENTS = [] }: BillingAccount, { payload, earlier }: Attempt): boolean {
  const [{ TYPE, AMOUNT, CONTENT }] = payload.SOURCES;
  const isIt = (payment: Payment) =>
    payment.TYPE === TYPE &&
    payment.AMOUNT === AMOUNT &&
    (payment.CARD?.PAYMENT_ID === CONTENT || String(payment.CONTENT ?? "") === CONTENT);
  return (PAYMENTS as Partial<BillingPaymentDetail>[]).some(
    ({ ID, PAYMENT }) => !earlier.includes(ID!) && (!PAYMENT || isIt(PAYMENT)),
  );
}
