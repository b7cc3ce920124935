import { generateTicket } from "@/backoffice/generateTicket";
import { logConsole } from "@/backoffice/log";
import { lookUpTicket } from "@/backoffice/lookUp";
import { isRefusal, isSignedOut } from "@/backoffice/transport";
import type { JournalEntry, OfflineTicket } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import { giveToQueuedSale } from "@/store/actions/tickets/queuedSales";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { addOfflineTicket, forgetCards, isOver, removeOfflineTicket } from "@/store/slices/offline";
import { whileBound } from "@/store/whileBound";
import { inRounds } from "@/values/inRounds";
import { succeeds } from "@/values/succeeds";
import { cancelIntent, cancelOfflinePaymentIntents, keepsTrying } from "../cards/cancelCard";
import { isPaidSince } from "../ticketChanges";
import { dropArrivedSales } from "./arrivedSales";
import { deleteTicket } from "./deleteTicket";
import { changeEntry, closeSale, endEntry, findSale, isOpen, noteSale } from "./journal";
import { IS_PAID, showNotice, tell, tellEnd } from "./notices";
import { cardsOf, hasCardPayment } from "./ownPayments";

/** Until what nobody could answer is asked again. */
const PAUSE = 30_000;

const memory = perStore(() => ({
  /** By `uniqueID`. Each says whether nothing is left to ask. */
  settling: new Map<string, () => Promise<boolean>>(),
  next: undefined as ReturnType<typeof setTimeout> | undefined,
}));

/**
 * Ends the sales that nobody is working on: after a start, when the line is back, when a sale is left, and every 30 seconds
 * while something is left. Each ends in one way: its ticket has its payments; it waits in the queue; or it is taken back,
 * with its cards cancelled. What a restart has hidden from the cashier, they read. Never rejects.
 */
export const settleSales = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  clearTimeout(memory(getState).next);
  dispatch(cancelOfflinePaymentIntents());
  const settled = await Promise.all([
    ...getState().offline.journal.map(({ uniqueID }) => dispatch(settleInRounds(uniqueID))),
    dispatch(dropArrivedSales()),
  ]);
  if (settled.every(Boolean) || !keepsTrying(getState())) return;
  clearTimeout(memory(getState).next);
  memory(getState).next = setTimeout(() => dispatch(settleSales()), PAUSE);
};

/** Nobody works on this sale any more; without an id, on none: the device turns to another shop, or signs out. */
export const leaveSale =
  (uniqueID?: string | null): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    closeSale(getState, uniqueID);
    return dispatch(settleSales());
  };

/** A queued sale is thrown away, and so are its card payments, unless its ticket has them. */
export const dropQueuedSale =
  ({ ID, UNIQUE_ID, SOURCES }: OfflineTicket): Thunk =>
  (dispatch, getState) => {
    const position = getState().offline.tickets.findIndex((sale) => sale.UNIQUE_ID === UNIQUE_ID);
    dispatch(removeOfflineTicket(position));
    dispatch(noteSale(UNIQUE_ID, { ticketID: ID, cards: cardsOf(SOURCES).map(({ id, amount }) => ({ id, amount })) }));
    dispatch(leaveSale(UNIQUE_ID));
  };

/** The ticket of this `UNIQUE_ID` is deleted, if there is one. Once it has been `made`, call it again. */
export const dropTicket =
  (uniqueID: string, made?: TicketRecord | null): Thunk<Promise<void>> =>
  (dispatch) => {
    dispatch(changeEntry(uniqueID, { isDropped: true, isFired: false, ...(made && { ticketID: made.ID }) }));
    return dispatch(leaveSale(uniqueID));
  };

const settleInRounds =
  (uniqueID: string): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    if (isOpen(getState, uniqueID)) return true;
    const { settling } = memory(getState);
    const log = (failure: unknown) => logConsole("Nobody knows yet how a sale has ended", failure);
    const run = () => succeeds(dispatch(settle(uniqueID)), log);
    if (!settling.has(uniqueID)) settling.set(uniqueID, inRounds(run));
    return settling.get(uniqueID)!();
  };

/** Rejects when nobody could say: what is left of the sale stays in the journal. */
const settle =
  (uniqueID: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(showNotice(uniqueID));
    dispatch(queuePaid(uniqueID));
    await dispatch(sendOrder(uniqueID));
    const entry = findSale(getState(), uniqueID);
    if (!entry || isOver({ ...entry, notice: null })) return;

    const found = await whileBound(getState, findTicket(entry)).catch((): undefined => undefined);
    dispatch(tellEnd(entry, found));
    if (found === undefined) throw new Error("No answer");
    const isTakenUp = () => isOpen(getState, uniqueID); // a cart that the kitchen has is charged under the same id again
    if (isTakenUp()) return;
    if (!found && findSale(getState(), uniqueID)?.ticketID !== entry.ticketID) return; // made meanwhile: asked once more
    if (found && entry.isDropped) await dispatch(takeBack(found));
    dispatch(endEntry(uniqueID, { isDropped: false }));

    for (const card of findSale(getState(), uniqueID)?.cards ?? []) {
      if (isTakenUp()) return;
      if (found && hasCardPayment(found, card.id)) dispatch(forgetCards([card.id]));
      // Once asked for, a cancellation is kept and tried again by itself.
      else if (!isInUse(getState(), card.id)) await dispatch(cancelIntent(card)).catch(() => null);
    }
  };

/**
 * There is none to look for where neither the order nor its payment has left. One that was deleted may have been made again,
 * with another `ID`: its request has arrived twice.
 */
const findTicket = async ({ uniqueID, ticketID, isSent, isFired, isDropped }: JournalEntry) =>
  ticketID || isSent || isFired || isDropped ? lookUpTicket((!isDropped && ticketID) || uniqueID) : null;

/** Whether another sale has the card: a fired order may have begun under another `UNIQUE_ID` than it ends with. */
function isInUse({ checkout, ticket, kiosk, offline }: RootState, id: string): boolean {
  const sources = [...ticket.sources, ...offline.tickets.flatMap(({ SOURCES }) => SOURCES)];
  return [checkout.stripePaymentIntent, kiosk.payment, ...cardsOf(sources)].some((card) => card?.id === id);
}

/** A sale that is paid in full goes into the queue. What the back office has of it already, `dropArrivedSales` finds. */
const queuePaid =
  (uniqueID: string): Thunk =>
  (dispatch, getState) => {
    const { paid, isSent = false, cards = [] } = findSale(getState(), uniqueID) ?? {};
    if (!paid) return;
    dispatch(addOfflineTicket({ ...paid, local: { ...paid.local, wasSent: isSent } }));
    const taken = cardsOf(paid.SOURCES).map(({ id }) => id);
    const others = cards.filter(({ id }) => !taken.includes(id));
    dispatch(tell(uniqueID, ...IS_PAID)); // names the sale, so first
    dispatch(endEntry(uniqueID, { cards: others }));
  };

/** A kiosk has no queue that somebody could send. */
const sendOrder =
  (uniqueID: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { order } = findSale(getState(), uniqueID) ?? {};
    if (!order) return;
    await whileBound(getState, generateTicket(order, true)).catch((failure) => {
      if (!isRefusal(failure) || isSignedOut(failure)) throw failure;
    });
    dispatch(changeEntry(uniqueID, { order: null, isSent: true })); // its ticket says what became of the card
  };

/** Deletes a ticket that was made for the kitchen, and that nobody will pay. */
const takeBack =
  (found: TicketRecord): Thunk<Promise<void>> =>
  async (dispatch) => {
    const isTakenOver = !!found.DATE_SENT || isPaidSince(found, []); // by another register
    if (!dispatch(giveToQueuedSale(found)) && !isTakenOver) await deleteTicket(found.ID, found.ITEMS);
  };
