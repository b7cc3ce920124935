import type { JournalEntry, ProcessorPaymentIntent } from "@/records/checkout";
import { fetchTotal } from "@/store/actions/cart/totals";
import { remove } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { updateJournal } from "@/store/slices/offline";
import { ignore } from "@/values/ignore";
import { isEqual } from "@/values/isEqual";

// Checkout isn't saved. What would be lost with it lies in a journal on the device: an entry a sale, from before its first
// card is asked for until its end is known. `settleSales` ends those that nobody is working on.

const memory = perStore(() => ({
  /** The `uniqueID`s of the sales that a screen or a request is working on. */
  open: new Set<string>(),
  /** Of those that were begun since the app started: their cashier sees how they end. */
  known: new Set<string>(),
}));

export const findSale = ({ offline }: RootState, uniqueID: string | null): JournalEntry | undefined =>
  offline.journal.find((entry) => entry.uniqueID === uniqueID);

type Fields = Partial<JournalEntry>;

/** Notes what has come to be known of a sale. */
export const changeEntry =
  (uniqueID: string, fields: Fields | ((entry: JournalEntry) => Fields)): Thunk =>
  (dispatch, getState) => {
    const entry = findSale(getState(), uniqueID) ?? { uniqueID };
    const changed = { ...entry, ...(typeof fields === "function" ? fields(entry) : fields) };
    if (!isEqual(entry, changed)) dispatch(updateJournal(changed));
  };

/** The sale has its end: its ticket or the queue has the payments, or the cashier has given it up. */
export const endEntry = (uniqueID: string, fields: Fields = {}) =>
  changeEntry(uniqueID, { asksCash: false, cash: 0, paid: null, isSent: false, isFired: false, ...fields });

/** The same as `changeEntry` for a sale that somebody is working on. Resolves once it lies on the device; never rejects. */
export const noteSale =
  (uniqueID: string, fields: Parameters<typeof changeEntry>[1]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { open, known } = memory(getState);
    open.add(uniqueID);
    known.add(uniqueID);
    const before = getState().offline.journal;
    dispatch(changeEntry(uniqueID, fields));
    if (getState().offline.journal !== before) await saveNow("offline").catch(ignore); // the cashier is told there
  };

/** The same for the sale in checkout. */
export const noteCheckout =
  (fields: Fields = {}): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { id, uniqueID, name } = getState().ticket;
    if (uniqueID) await dispatch(noteSale(uniqueID, { ticketID: id, name, total: dispatch(fetchTotal()), ...fields }));
  };

/** Call it as soon as a card payment is made, and wait for it before a card is asked for. */
export const rememberCard = ({ id, amount }: ProcessorPaymentIntent, uniqueID: string) =>
  noteSale(uniqueID, ({ cards = [] }) => ({ cards: [...remove(cards, (card) => card.id === id), { id, amount }] }));

/** The same for the sale in checkout. */
export const rememberCheckoutCard =
  (intent: ProcessorPaymentIntent): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { uniqueID } = getState().ticket;
    await Promise.all([dispatch(noteCheckout()), dispatch(rememberCard(intent, uniqueID ?? intent.id))]);
  };

/** A fired order gets a new `UNIQUE_ID`, and so does its payment: the back office doesn't know the old one. */
export const renameSale =
  (from: string, to: string): Thunk =>
  (dispatch, getState) => {
    const { paid, ...entry } = findSale(getState(), from) ?? {};
    dispatch(updateJournal({ uniqueID: from }));
    dispatch(noteSale(to, { ...entry, uniqueID: to, paid: paid && { ...paid, UNIQUE_ID: to } }));
    memory(getState).open.delete(from);
  };

/** Whether its payment has been sent, and may have arrived. */
export const wasSent = (state: RootState, uniqueID: string | null): boolean => !!findSale(state, uniqueID)?.isSent;

/** Whether somebody is working on it. */
export const isOpen = (getState: () => RootState, uniqueID: string): boolean => memory(getState).open.has(uniqueID);

/** Whether its cashier has seen how it went: not when the app was closed over it. */
export const isKnown = (getState: () => RootState, uniqueID: string): boolean => memory(getState).known.has(uniqueID);

/** Nobody works on it any more; without an id, on none. */
export function closeSale(getState: () => RootState, uniqueID?: string | null): void {
  const { open } = memory(getState);
  if (uniqueID === undefined) open.clear();
  else if (uniqueID) open.delete(uniqueID);
}
