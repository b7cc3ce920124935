import type { JournalEntry } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { tellCashier } from "@/store/tellCashier";
import { toDollars } from "@/values/money";
import { changeEntry, findSale, isKnown } from "./journal";
import { hasCardPayment } from "./ownPayments";

/** What a cashier reads whose app was closed over the sale. */
export const noteOf = (
  { account, name, total }: Pick<JournalEntry, "name" | "total"> & { account?: string } = {},
  title: string,
  text: string,
): [string, string] => {
  const order = name && name !== "Register Order" ? `the order of ${name}` : "an order";
  const sale = account ? `the account of ${account}` : total ? `${order} for ${toDollars(total, true)}` : order;
  return [title, `The app was closed while ${sale} was being paid. ${text}`];
};
export const IS_PAID = ["Order Is Paid", "It is paid: don't charge it again."] as const;

/** Those shown since the app started. */
const shown = perStore(() => new Set<string>());

/** After a restart only: else the cashier has seen the sale end. */
export const tell =
  (uniqueID: string, title: string, text: string): Thunk =>
  (dispatch, getState) => {
    const entry = findSale(getState(), uniqueID);
    if (isKnown(getState, uniqueID) || getState().auth.kiosk || entry?.notice !== undefined) return;
    dispatch(changeEntry(uniqueID, { notice: noteOf(entry, title, text) }));
    dispatch(showNotice(uniqueID));
  };

/** It stays in the journal until it has been read. */
export const showNotice =
  (uniqueID: string): Thunk =>
  (dispatch, getState) => {
    const { notice } = findSale(getState(), uniqueID) ?? {};
    if (!notice || shown(getState).has(uniqueID) || getState().auth.kiosk) return;
    shown(getState).add(uniqueID);
    tellCashier(...notice, () => dispatch(changeEntry(uniqueID, { notice: null })));
  };

/** Of a sale that this register hasn't paid in full. Of its ticket, `undefined` says that nobody knows yet. */
export const tellEnd =
  ({ uniqueID, asksCash, cash, cards, isFired, isSent }: JournalEntry, found: TicketRecord | null | undefined): Thunk =>
  (dispatch) => {
    const others = cards?.filter(({ id }) => !found || !hasCardPayment(found, id));
    const returns = [
      cash &&
        `Please give back the ${toDollars(cash, true)} that the customer has handed over${asksCash ? ", and any cash since" : ""}.`,
      asksCash && !cash && "Please give back any cash that the customer has handed over.",
      others?.length && "Their card payment is being cancelled.",
    ];
    const say = (title: string, ...hints: unknown[]) =>
      dispatch(tell(uniqueID, title, hints.filter(Boolean).join(" ")));
    if (found?.ITEMS.every(({ DATE_PAYED }) => DATE_PAYED)) return say(...IS_PAID, ...returns); // elsewhere
    const isWithKitchen = isFired || (isSent && found?.FROM_CHECKOUT) || found?.DATE_SENT;
    const hints = [
      ...returns,
      isWithKitchen && found && `${found.DATE_SENT ? "The kitchen has it: pay" : "Pay"} it off in "Transactions".`,
      isWithKitchen && found === undefined && 'The kitchen may have it: look for it in "Transactions".',
    ];
    if (hints.some(Boolean)) say("Order Is Not Paid", "It is not paid.", ...hints);
  };
