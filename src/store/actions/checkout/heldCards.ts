import { lookUpTicket } from "@/backoffice/lookUp";
import type { HeldCard, OfflineTicket, ProcessorPaymentIntent } from "@/records/checkout";
import { remove } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { forgetHeldCards, updateOffline } from "@/store/slices/offline";
import { tellCashier } from "@/store/tellCashier";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { isEqual } from "@/values/isEqual";
import { soldTickets } from "../tickets/soldTickets";
import { cancelIntent, cancelOfflinePaymentIntents, keepsTrying } from "./cancelCard";
import { cardsOf, describeCard, hasCardPayment } from "./ownPayments";

// Checkout isn't saved, but its card payments are, from their creation until a ticket has them or they are cancelled.
// Whatever ends a sale, a restart included, no customer's money stays held.

const memory = perStore(() => ({
  /** The `id`s of those that belong to the sale under way. */
  open: new Set<string>(),
  /** Of those that were made since the app started. */
  known: new Set<string>(),
  /** Of those whose ticket is being looked up. */
  asked: new Set<string>(),
}));

/**
 * Call it as soon as a card payment is made, and wait for it before a card is asked for. The sale is the one in checkout
 * unless another is named. Never rejects.
 */
export const rememberCard =
  ({ id, amount }: ProcessorPaymentIntent, sale?: Pick<HeldCard, "ticketID" | "uniqueID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { ticket, offline } = getState();
    const card: HeldCard = { id, amount, ...(sale ?? { ticketID: ticket.id, uniqueID: ticket.uniqueID }) };
    memory(getState).open.add(id);
    memory(getState).known.add(id);
    if (offline.heldCards.some((held) => isEqual(held, card))) return;
    dispatch(updateOffline({ heldCards: [...remove(offline.heldCards, (held) => held.id === id), card] }));
    await saveNow("offline").catch(ignore); // the cashier is told there
  };

/** The sale is over. What is left of its card payments is looked into. */
export const releaseCards = (): Thunk => (dispatch, getState) => {
  memory(getState).open.clear();
  dispatch(settleCards());
};

/** A queued sale is thrown away, and so are its card payments, unless its ticket has them. */
export const releaseQueuedCards =
  ({ ID, UNIQUE_ID, SOURCES }: OfflineTicket): Thunk =>
  (dispatch, getState) => {
    soldTickets(getState).delete(UNIQUE_ID); // no payment is on its way to it any more
    for (const card of cardsOf(SOURCES)) {
      dispatch(rememberCard(card, { ticketID: ID, uniqueID: UNIQUE_ID }));
      memory(getState).open.delete(card.id); // those of a sale that is half paid stay open
    }
    dispatch(settleCards());
  };

/** Sees to the card payments of sales that are over: at the start, and whenever the line is back. */
export const settleHeldCards = (): Thunk<Promise<void>> => (dispatch) => {
  dispatch(cancelOfflinePaymentIntents());
  return dispatch(settleCards());
};

const settleCards = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { open, asked } = memory(getState);
  // A payment that is on its way to its ticket may yet arrive.
  const isBusy = ({ id, uniqueID }: HeldCard) =>
    open.has(id) || asked.has(id) || soldTickets(getState).has(uniqueID ?? "");
  const cards = getState().offline.heldCards.filter((card) => !isBusy(card));
  await Promise.all(
    cards.map(async (card) => {
      asked.add(card.id);
      await dispatch(settle(card)).catch(() => {
        if (keepsTrying(getState())) setTimeout(() => dispatch(settleCards()), PAUSE);
      });
      asked.delete(card.id);
    }),
  );
};

/** Until a ticket of which nobody knew is looked up again. */
const PAUSE = 30_000;

/** Fails when nobody knows whether a ticket has the payment: then it is kept for later. */
const settle =
  (card: HeldCard): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const id = card.ticketID ?? card.uniqueID;
    const ticket = id ? await whileBound(getState, lookUpTicket(id)) : null;
    if (ticket && hasCardPayment(ticket, card.id)) return void dispatch(forgetHeldCards([card.id]));

    const end = await dispatch(cancelIntent({ id: card.id, amount: card.amount })).catch(() => null);
    if (memory(getState).known.has(card.id)) return; // the cashier has seen that sale end
    const payment = `The app was closed in the middle of ${describeCard(card)}.`;
    if (end === "succeeded") {
      tellCashier("Card Was Charged", `${payment} The card was charged: please check that its order is there.`);
    } else {
      const outcome = end ? "has been cancelled" : "will be cancelled";
      tellCashier("Card Payment Cancelled", `${payment} It ${outcome}, and the order is not paid.`);
    }
  };
