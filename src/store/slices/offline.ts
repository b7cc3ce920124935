import { createAction, createReducer } from "@reduxjs/toolkit";
import type { JournalEntry, OfflineCrypt, OfflineTicket, ProcessorPaymentIntent } from "@/records/checkout";
import type { OfflineTimeStamp } from "@/records/staff";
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
  /** The sale under way, and those whose end nobody knows. */
  journal: JournalEntry[];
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
  journal: [],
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

/** Puts the entry in the place of the sale's last one. One that holds nothing goes. */
export const updateJournal = createAction<JournalEntry>("UPDATE_OFFLINE_JOURNAL");
/** A ticket, a queued sale or a cancellation has taken these card payments over. */
export const forgetCards = createAction<string[]>("FORGET_CARDS");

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

/** Whether nothing of the sale is left to see to. */
export const isOver = ({ cards, charges, notice, ...entry }: JournalEntry): boolean => {
  const { asksCash, cash, paid, order, isSent, isFired, isDropped } = entry;
  const isPending = asksCash || cash || paid || order || isSent || isFired || isDropped || notice;
  return !cards?.length && !charges?.length && !isPending;
};

export default createReducer(initialState, (on) => {
  on.addCase(updateOffline, (offline, { payload }) => ({ ...offline, ...payload }));
  on.addCase(updateOfflineTickets, (offline, { payload }) => ({ ...offline, tickets: payload }));
  on.addCase(updateOfflineTimeCards, (offline, { payload }) => ({ ...offline, timecards: payload }));
  on.addCase(updateOfflinePaymentIntents, (offline, { payload }) => ({ ...offline, paymentIntents: payload }));
  on.addCase(updateJournal, (offline, { payload }) => {
    const isIt = ({ uniqueID }: JournalEntry) => uniqueID === payload.uniqueID;
    const { journal } = offline;
    if (isOver(payload)) return { ...offline, journal: remove(journal, isIt) };
    return { ...offline, journal: journal.some(isIt) ? change(journal, isIt, () => payload) : [...journal, payload] };
  });
  on.addCase(forgetCards, (offline, { payload }) => {
    const isTaken = ({ id }: { id: string }) => payload.includes(id);
    const journal = change(
      offline.journal,
      ({ cards }) => !!cards?.some(isTaken),
      (entry) => ({ ...entry, cards: remove(entry.cards ?? [], isTaken) }),
    );
    return journal === offline.journal ? offline : { ...offline, journal: remove(journal, isOver) };
  });
  on.addCase(updateOfflineForceMode, (offline, { payload }) => ({ ...offline, forceMode: payload }));
  on.addCase(updateOfflineCrypt, (offline, { payload }) => ({ ...offline, crypt: payload }));
  on.addCase(updateDirty, (offline, { payload }) => ({ ...offline, dirty: payload }));
});
