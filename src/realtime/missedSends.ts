// What went to the kitchen while this device was cut off, off or a kiosk: no event tells it again, and nobody would make it.
import { fetchCompletedTickets, fetchTicketsSince } from "@/backoffice/kitchen";
import { officeTime } from "@/backoffice/officeTime";
import { passRefusal } from "@/backoffice/transport";
import { isPrintedHere } from "@/devices/printing/print";
import { isItem } from "@/devices/printing/printerFilters";
import { HOUR, MINUTE, type Time } from "@/records/common";
import { isUnpaid, isVoided, type LineItem, sentBatches, type TicketRecord } from "@/records/tickets";
import { loadTicketData } from "@/store/actions/tickets/openTickets";
import { LAST_NEWS_MS } from "@/store/newsTime";
import type { Thunk } from "@/store/reducer";
import { updateAnnouncedSends, updateLateSends } from "@/store/slices/hardware";
import { askForTicket, whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { print, ring } from "./announce";
import {
  cancelSlips,
  fetchSend,
  findBatches,
  itemsOf,
  latestItems,
  markWhole,
  noteSend,
  saveSends,
} from "./kitchenSends";
import { dropCancelled } from "./watchCancelled";

/** After half a day nobody waits for an order any more. */
const PATIENCE = 12 * HOUR;

/** What this device knew when events were last sure to reach it, and when that was; 0 where it was long ago. */
export interface Known {
  time: Time;
  open: TicketRecord[];
}

/**
 * Loads the open tickets, and announces what was missed of them, and of those that are done by now: what completes itself is
 * open no more. Gives those of which nobody knows yet what has become of them.
 */
export const readTickets =
  ({ time, open: before }: Known = { time: 0, open: [] }): Thunk<Promise<TicketRecord[]>> =>
  async (dispatch, getState) => {
    // The last 150 orders are a megabyte: after a short outage, only what was sent meanwhile is asked for.
    const closed = time
      ? fetchTicketsSince(time + officeTime() - Date.now() - LAST_NEWS_MS)
      : fetchCompletedTickets(150);
    const [done, open] = await Promise.all([whileBound(getState, closed), dispatch(loadTicketData())]);
    const gone = time ? await dispatch(readGone(before, done)) : [];
    dispatch(announceMissed([...done, ...gone]));
    dispatch(dropCancelled()).catch(ignore);
    return open;
  };

/** Those that were open before, and aren't any more: more may have been sent of them, too. */
const readGone =
  (before: TicketRecord[], done: TicketRecord[]): Thunk<Promise<TicketRecord[]>> =>
  async (_, getState) => {
    const found = new Set([...done, ...getState().tickets.data].map(({ ID }) => ID));
    const read = ({ UNIQUE_ID }: TicketRecord) => askForTicket(getState, UNIQUE_ID).catch(passRefusal);
    const gone = await Promise.all(before.filter(({ ID }) => !found.has(ID)).map(read));
    return gone.filter((ticket) => !!ticket);
  };

/** What no event has told of the tickets that were read. */
export const announceMissed =
  (done: TicketRecord[] = []): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().tickets;
    const open = new Set(data.map(({ ID }) => ID));
    const closed = done.filter(({ ID }) => !open.has(ID)).reverse();
    for (const ticket of closed) if (isVoided(ticket)) dispatch(cancelSlips(ticket));
    dispatch(announceUnknown([...closed, ...data].flatMap(sendsOf)));
    dispatch(markWhole(true));
    if (!getState().hardware.announcedSends) dispatch(updateAnnouncedSends([]));
    dispatch(saveSends());
  };

/**
 * Rings and prints what isn't known of these sends, the oldest first. What is older than ten minutes somebody may have
 * noticed without its slip: whether it is still wanted, `LateSlips` asks. For a device that has just been bound, all that it
 * finds was there before.
 */
export const announceUnknown =
  (sends: TicketRecord[]): Thunk =>
  (dispatch, getState) => {
    const isNew = !getState().hardware.announcedSends;
    // A merge or a split takes lines to another ticket together with their batch. If that was missed, it is so in both.
    const isMoved = dispatch(findBatches());
    const late: TicketRecord[] = [];
    for (const send of sends) {
      if (dispatch(fetchSend(send))) continue;
      const isMissed = !isNew && !isMoved(send) && isStillToMake(send);
      const isLate = isMissed && officeTime() - sentTime(send) >= 10 * MINUTE;
      if (isLate && isPrintedHere(send, isUnpaid(send))) {
        dispatch(noteSend(send, "late"));
        late.push(send);
      } else if (isMissed && !isLate) {
        dispatch(noteSend(send, "announced"));
        dispatch(ring(send));
        printSend(send);
      } else dispatch(noteSend(send, "found"));
    }
    if (late.length > 0) dispatch(updateLateSends([...getState().hardware.lateSends, ...late]));
  };

/** Prints late sends after all. */
export const printLate =
  (sends: TicketRecord[]): Thunk =>
  (dispatch) => {
    for (const send of sends) printSend(send);
    dispatch(dismissLate(sends));
  };

export const dismissLate =
  (sends: TicketRecord[]): Thunk =>
  (dispatch) => {
    for (const send of sends) dispatch(noteSend(send, "found"));
    dispatch(saveSends());
  };

export const printSend = (send: TicketRecord): void => print(send, isUnpaid(send), sentBatches(send).length > 1);

function isStillToMake(send: TicketRecord): boolean {
  if (send.IGNORE_PRINT_TICKET || isVoided(send) || latestItems(send).every((line) => isMade(line, send))) return false;
  return officeTime() - Math.max(sentTime(send), send.DATE_SCHEDULED ?? 0) < PATIENCE;
}

/** What completes itself is made by whoever has its slip. */
const isMade = (line: LineItem, ticket: TicketRecord) =>
  line.AUTO_COMPLETED !== 1 && Boolean(ticket.DATE_COMPLETED || line.DATE_COMPLETED);

/** The late sends of which something is still to be made, also by another ticket that a merge or a split has given it to. */
export function selectWanted(sends: TicketRecord[], tickets: TicketRecord[]): TicketRecord[] {
  if (sends.length === 0) return sends;
  const open = new Map(tickets.flatMap((ticket) => itemsOf(ticket).map((line) => [line.ID, isMade(line, ticket)])));
  return sends.filter((send) => latestItems(send).some((line) => !(open.get(line.ID) ?? line.AUTO_COMPLETED !== 1)));
}

function sentTime(send: TicketRecord): Time {
  const batch = sentBatches(send).at(-1);
  return batch?.DATE_SENT ?? batch?.DATE_CREATED ?? send.DATE_SENT ?? 0;
}

/** The ticket as it was at each of its sends. What has been added since gets its slip when it is sent. */
export function sendsOf(ticket: TicketRecord): TicketRecord[] {
  if (!ticket.DATE_SENT) return [];
  const sent = sentBatches(ticket);
  const lines = ticket.savedItems ?? ticket.ITEMS;
  const earlier = sent.slice(0, -1).map((_, at) => {
    const BATCHES = sent.slice(0, at + 1);
    const ITEMS = lines.filter((line) => BATCHES.some(({ ID }) => ID === line.BATCH_ID));
    return { ...ticket, BATCHES, ITEMS, savedItems: undefined };
  });
  const isSent = (line: LineItem) => line.BATCH_ID != null || !isItem(line);
  const isTold = itemsOf(ticket).some(isSent) && !lines.every(isSent);
  return [...earlier, isTold ? { ...ticket, ITEMS: lines.filter(isSent), savedItems: undefined } : ticket];
}
