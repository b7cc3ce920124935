import { createAction } from "@reduxjs/toolkit";
import type { JournalEntry, OfflineCrypt, OfflineTicket, ProcessorPaymentIntent } from "@/records/checkout";
import type { OfflineTimeStamp } from "@/records/staff";
import { append, change, changerOf, put, remove, withoutAt } from "../changeList";
import { defineSlice } from "../defineSlice";

/** Work done without a connection. It waits here until the back office has it, through restarts of the app. */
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

const { sets, merges, reducer } = defineSlice<OfflineState>({
  location: null,
  tickets: [],
  timecards: [],
  paymentIntents: [],
  journal: [],
  forceMode: false,
  dirty: false,
  crypt: null,
});

export const updateOffline = merges("UPDATE_OFFLINE");
export const updateOfflineTickets = sets("tickets", "UPDATE_OFFLINE_TICKETS");
export const updateOfflineTimeCards = sets("timecards", "UPDATE_OFFLINE_TIMECARDS");
export const updateOfflinePaymentIntents = sets("paymentIntents", "UPDATE_OFFLINE_PAYMENT_INTENTS");
export const updateOfflineForceMode = sets("forceMode", "UPDATE_OFFLINE_FORCE_MODE");
export const updateOfflineCrypt = sets("crypt", "UPDATE_OFFLINE_CRYPT");
const updateDirty = sets("dirty", "UPDATE_DIRTY");
export const setOfflineDirty = () => updateDirty(true);
export const resetOfflineDirty = () => updateDirty(false);

/** Puts the entry in the place of the sale's last one. One that holds nothing goes. */
export const updateJournal = createAction<JournalEntry>("UPDATE_OFFLINE_JOURNAL");
/** A ticket, a queued sale or a cancellation has taken these card payments over. */
export const forgetCards = createAction<string[]>("FORGET_CARDS");

// The log that the back office has of the queue is out of date with these. A punch that is added isn't in it yet.
const changeQueue = changerOf(
  (state) => state.offline.tickets,
  (tickets) => updateOffline({ tickets, dirty: true }),
);
const changePunches = changerOf(
  (state) => state.offline.timecards,
  (timecards) => updateOffline({ timecards, dirty: true }),
);

/** Queues a sale. One that is queued already keeps its place: a retried sale is still one sale. */
export const addOfflineTicket = changeQueue((tickets, ticket: OfflineTicket) =>
  put(tickets, ({ UNIQUE_ID }) => !!UNIQUE_ID && UNIQUE_ID === ticket.UNIQUE_ID, ticket),
);
/** Takes the sale at this position out of the queue. */
export const removeOfflineTicket = changeQueue(withoutAt<OfflineTicket>);

export const removeOfflineTimeCard = changePunches(withoutAt<OfflineTimeStamp>);
export const addOfflineTimeCard = changerOf(
  (state) => state.offline.timecards,
  updateOfflineTimeCards,
)(append<OfflineTimeStamp>);

/** Whether nothing of the sale is left to see to. */
export const isOver = (entry: JournalEntry): boolean => {
  const { cards, asksCash, cash, paid, order, isSent, isFired, isDropped, notice } = entry;
  return !(cards?.length || asksCash || cash || paid || order || isSent || isFired || isDropped || notice);
};

export default reducer((on) => {
  on.addCase(updateJournal, (offline, { payload }) => {
    const isIt = ({ uniqueID }: JournalEntry) => uniqueID === payload.uniqueID;
    const { journal } = offline;
    return { ...offline, journal: isOver(payload) ? remove(journal, isIt) : put(journal, isIt, payload) };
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
});
