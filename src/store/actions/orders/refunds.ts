// What happens to a ticket's money after the sale. The back office works out every amount.
import { fetchEmployeeByPin } from "@/backoffice/employees";
import { officeTime } from "@/backoffice/officeTime";
import { request } from "@/backoffice/request";
import { Unconfirmed } from "@/backoffice/sendOnce";
import { passRefusal } from "@/backoffice/transport";
import type { Cents } from "@/records/common";
import type { Payment, PaymentTransaction, TicketRecord } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { dropSlips } from "@/store/slices/hardware";
import { isEqual } from "@/values/isEqual";
import { sumOf } from "@/values/sum";
import { changeEntry, findSale, noteSale } from "../checkout/journal/journal";
import { moveMoneyOnce } from "./moveMoneyOnce";
import { keepPastTicket } from "./pastTickets";

/** Whole lines by their `ID`s, or an amount. */
export type RefundOf = { ITEMS: number[] } | { AMOUNT: Cents };

export interface RefundDetails {
  DRAWER?: number | null;
  NOTES?: string | null;
  EMPLOYEE_PIN?: string | null;
}

export interface RefundOutcome {
  ticket: TicketRecord;
  /** To hand back. */
  cash: Cents;
  /** It is the outcome of an earlier try that asked for something else: what was asked now has not been sent. */
  isEarlier: boolean;
}

export const refundTicket =
  (ticket: TicketRecord, wanted: RefundOf, details: RefundDetails = {}): Thunk<Promise<RefundOutcome>> =>
  async (dispatch, getState) => {
    // Without a PIN, the refund bears no name, or the cashier's.
    const pin = details.EMPLOYEE_PIN || getState().shop.employee?.PIN;
    const entry = entryOf(ticket);
    const send = async () => {
      await dispatch(noteSale(entry, { notice: describeDoubt(ticket) }));
      const path = `tickets/${ticket.ID}/${"ITEMS" in wanted ? "refund" : "refund/custom"}`;
      const body = { ...wanted, ...details, SEND_TEXT: true };
      const reply = await request<{ ticket: TicketRecord; transactions: PaymentTransaction[] }>(path, "POST", body);
      const inCash = reply.transactions.filter(({ PAYMENT }) => PAYMENT?.TYPE === "CASH");
      return { asked: wanted, now: reply.ticket, cash: sumOf(inCash, ({ TOTAL }) => TOTAL) };
    };
    const trace = async (now: TicketRecord, before: TicketRecord) => {
      const giver = pin ? await fetchName(String(pin)) : undefined;
      const refund = findRefund(before, now, wanted, giver);
      if (!refund) return null;
      return { asked: wanted, now, cash: Math.min(refund.AMOUNT, cashRefunded(now) - cashRefunded(before)) };
    };
    const refund = dispatch(moveMoneyOnce(ticket, { name: "refund", send, trace }));
    const isKnown = refund.then(
      () => true,
      (failure) => !(failure instanceof Unconfirmed),
    );
    if (await isKnown) dispatch(changeEntry(entry, { notice: null }));
    const { asked, now, cash } = await refund;
    return { ticket: dispatch(keepPastTicket({ ...ticket, ...now })), cash, isEarlier: !isEqual(asked, wanted) };
  };

const entryOf = ({ ID }: TicketRecord) => `refund_${ID}`;

/** Whether nobody knows how its last refund went. The next try finds out, and tells which cash to hand back. */
export const isRefundOpen =
  (ticket: TicketRecord): Thunk<boolean> =>
  (_, getState) =>
    !!findSale(getState(), entryOf(ticket));

/** What the cashier reads after a restart. With the app ends what it knows of a refund, and the next try would be a second. */
const describeDoubt = ({ TICKET_NUMBER, NAME }: TicketRecord): [string, string] => {
  const order = `order #${TICKET_NUMBER}${NAME && ` of ${NAME}`}`;
  const hint = 'Check that in "Transactions" before you refund it again, and hand over what was refunded in cash.';
  return ["Refund Not Confirmed", `The app was closed before it was known whether ${order} was refunded. ${hint}`];
};

/** The name that a refund under this PIN bears. The device may still know its former owner, or a former name. */
async function fetchName(pin: string): Promise<string | undefined> {
  const found = await fetchEmployeeByPin(pin).catch(passRefusal);
  return found ? found.employee.FULL_NAME : undefined;
}

/** The refund that has come since, if it is the one asked for: another employee may have made the same one. */
function findRefund(before: TicketRecord, now: TicketRecord, wanted: RefundOf, employee?: string) {
  const known = new Set(before.PAYMENT_INTENT.REFUNDS?.map(({ ID }) => ID));
  const added = (now.PAYMENT_INTENT.REFUNDS ?? []).filter(
    ({ ID, EMPLOYEE_NAME }) => !known.has(ID) && (!EMPLOYEE_NAME || !employee || EMPLOYEE_NAME === employee),
  );
  if ("AMOUNT" in wanted) return added.find(({ AMOUNT }) => AMOUNT === wanted.AMOUNT);
  return now.ITEMS.some(({ ID, DATE_REFUNDED }) => DATE_REFUNDED && wanted.ITEMS.includes(ID)) ? added.at(-1) : null;
}

const cashRefunded = ({ PAYMENT_INTENT }: TicketRecord) =>
  sumOf(PAYMENT_INTENT.PAYMENTS ?? [], ({ TYPE, AMOUNT_REFUNDED }) => (TYPE === "CASH" ? AMOUNT_REFUNDED : 0));

/** Gives no money back: that is a refund of its own. */
export const voidTicket =
  (ticket: TicketRecord): Thunk<Promise<TicketRecord>> =>
  async (dispatch) => {
    const send = async (): Promise<TicketRecord> => {
      await request(`tickets/${ticket.UNIQUE_ID}/void`, "POST", { SEND_TEXT: true });
      const DATE_VOIDED = officeTime();
      return { ...ticket, DATE_VOIDED, PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, DATE_VOIDED } };
    };
    const trace = (now: TicketRecord) => (now.PAYMENT_INTENT.DATE_VOIDED ? now : null);
    const voided = await dispatch(moveMoneyOnce(ticket, { name: "void", send, trace }));
    dispatch(dropSlips(ticket)); // no event tells of one that was done
    return dispatch(keepPastTicket({ ...ticket, ...voided }));
  };

/** Takes a payment that was only authorised so far, together with its tip. */
export const capturePayment =
  (ticket: TicketRecord, PAYMENT: Payment, TIP: Cents): Thunk<Promise<TicketRecord>> =>
  async (dispatch) => {
    const send = () => request<TicketRecord>(`tickets/${ticket.UNIQUE_ID}/capture`, "POST", { TIP, PAYMENT });
    const trace = (now: TicketRecord) =>
      now.PAYMENT_INTENT.PAYMENTS.some(({ ID, DATE_CAPTURED }) => ID === PAYMENT.ID && DATE_CAPTURED) ? now : null;
    const captured = await dispatch(moveMoneyOnce(ticket, { name: `capture ${PAYMENT.ID}`, send, trace }));
    return dispatch(keepPastTicket({ ...ticket, ...captured }));
  };

/** What is left on the gift card that made a payment. */
export const fetchPayingCardBalance =
  ({ TYPE, CONTENT }: Payment): Thunk<Promise<Cents>> =>
  async (_, getState) => {
    const PAN = TYPE === "E_GIFT_CARD" ? String(CONTENT).split("-")[0] : CONTENT;
    const company = getState().shop.location?.COMPANY_ID;
    return (await request<{ BALANCE: Cents }>(`cards/lookup/${company}`, "POST", { PAN })).BALANCE;
  };
