import { createAction, createReducer } from "@reduxjs/toolkit";
import type { HeldCard, OfflineCrypt, OfflineTicket, ProcessorPaymentIntent } from "@/records/checkout";
import type { OfflineTimeStamp } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import { change, remove } from "../changeList";
import type { Thunk } from "../reducer";

/**
 * Work done without a connection. It waits here until the back office has it, through restarts of the app. What an older
 * version has saved may lack a list.
 */
export interface OfflineState {
  /** The `ID` of the location that it belongs to, for when nothing else on the device says so any more. */
  location: number | null;
  /** Sales, the oldest first. */
  tickets: OfflineTicket[];
  /** Clock punches: as they were made, until a run sorts them newest first. */
  timecards: OfflineTimeStamp[];
  /** Card payments that are to be taken back, until they are. */
  paymentIntents: ProcessorPaymentIntent[];
  /** Card payments of the sale under way, and of sales whose end nobody knows. */
  heldCards: HeldCard[];
  /** Tickets that nobody wants any more, until they are known to be gone. */
  strayTickets: Pick<TicketRecord, "UNIQUE_ID">[];
  /** Sales whose payment was sent, until the cashier has seen how they ended. */
  sentSales: Pick<TicketRecord, "UNIQUE_ID">[];
  /** Checkout runs offline whatever the connection. */
  forceMode: boolean;
  /** The queue has changed since the back office last got its log. */
  dirty: boolean;
  /** Encrypts the cards keyed offline. */
  crypt: OfflineCrypt | null;
}

const initialState: OfflineState = {
  location: null,
  tickets: [],
  timecards: [],
  paymentIntents: [],
  heldCards: [],
  strayTickets: [],
  sentSales: [],
  forceMode: false,
  dirty: false,
  crypt: null,
};

export const updateOffline = createAction<Partial<OfflineState>>("UPDATE_OFFLINE");
export const updateOfflineTickets = createAction<OfflineTicket[]>("UPDATE_OFFLINE_TICKETS");
export const updateOfflineTimeCards = createAction<OfflineTimeStamp[]>("UPDATE_OFFLINE_TIMECARDS");
export const updateOfflinePaymentIntents = createAction<ProcessorPaymentIntent[]>("UPDATE_OFFLINE_PAYMENT_INTENTS");
export const updateOfflineForceMode = createAction<boolean>("UPDATE_OFFLINE_FORCE_MODE");
export const updateOfflineCrypt = createAction<OfflineCrypt | null>("UPDATE_OFFLINE_CRYPT");
const updateDirty = createAction<boolean>("UPDATE_DIRTY");
export const setOfflineDirty = () => updateDirty(true);
export const resetOfflineDirty = () => updateDirty(false);

/** A ticket, a queued sale or a cancellation has taken these card payments over. */
export const forgetHeldCards = createAction<string[]>("FORGET_HELD_CARDS");

/** Queues a sale. One that is queued already keeps its place: a retried sale is still one sale. */
export const addOfflineTicket =
  (ticket: OfflineTicket): Thunk =>
  (dispatch, getState) => {
    const { tickets = [] } = getState().offline;
    const isIt = ({ UNIQUE_ID }: OfflineTicket) => !!UNIQUE_ID && UNIQUE_ID === ticket.UNIQUE_ID;
    dispatch(updateOfflineTickets(tickets.some(isIt) ? change(tickets, isIt, () => ticket) : [...tickets, ticket]));
    dispatch(setOfflineDirty());
  };

/** Takes the sale at this position out of the queue. */
export const removeOfflineTicket =
  (position: number): Thunk =>
  (dispatch, getState) => {
    const { tickets = [] } = getState().offline;
    dispatch(updateOfflineTickets(tickets.filter((_, index) => index !== position)));
    dispatch(setOfflineDirty());
  };

export const addOfflineTimeCard =
  (punch: OfflineTimeStamp): Thunk =>
  (dispatch, getState) => {
    const { timecards = [] } = getState().offline;
    dispatch(updateOfflineTimeCards([...timecards, punch]));
  };

export const removeOfflineTimeCard =
  (position: number): Thunk =>
  (dispatch, getState) => {
    const { timecards = [] } = getState().offline;
    dispatch(updateOfflineTimeCards(timecards.filter((_, index) => index !== position)));
    dispatch(setOfflineDirty());
  };

export default createReducer(initialState, (on) => {
  on.addCase(updateOffline, (offline, { payload }) => ({ ...offline, ...payload }));
  on.addCase(updateOfflineTickets, (offline, { payload }) => ({ ...offline, tickets: payload }));
  on.addCase(updateOfflineTimeCards, (offline, { payload }) => ({ ...offline, timecards: payload }));
  on.addCase(updateOfflinePaymentIntents, (offline, { payload }) => ({ ...offline, paymentIntents: payload }));
  on.addCase(forgetHeldCards, (offline, { payload }) => {
    const heldCards = remove(offline.heldCards, ({ id }) => payload.includes(id));
    return heldCards === offline.heldCards ? offline : { ...offline, heldCards };
  });
  on.addCase(updateOfflineForceMode, (offline, { payload }) => ({ ...offline, forceMode: payload }));
  on.addCase(updateOfflineCrypt, (offline, { payload }) => ({ ...offline, crypt: payload }));
  on.addCase(updateDirty, (offline, { payload }) => ({ ...offline, dirty: payload }));
});
