// What went to the kitchen while this device was cut off, off or a kiosk: no event tells it again, and nobody would make it.
import { fetchCompletedTickets, fetchTicketsSince } from "@/backoffice/kitchen";
import { officeTime } from "@/backoffice/officeTime";
import { fetchTicket } from "@/backoffice/tickets";
import { passRefusal } from "@/backoffice/transport";
import { isPrintedHere } from "@/devices/printing/print";
import { HOUR, MINUTE, type Time } from "@/records/common";
import { isUnpaid, isVoided, type LineItem, sentBatches, type TicketRecord } from "@/records/tickets";
import { fetchMissedSince } from "@/store/actions/session/readLocation";
import { loadTicketData } from "@/store/actions/tickets/openTickets";
import type { Thunk } from "@/store/reducer";
import { updateAnnouncedSends, updateLateSends } from "@/store/slices/hardware";
import { whileBound } from "@/store/whileBound";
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

/**
 * Loads the open tickets, and announces what was missed of them, and of those that are done by now. `held` are those that
 * were open when the line broke. Gives the one in the cart.
 */
export const readTickets =
  (held: TicketRecord[] = []): Thunk<Promise<TicketRecord | null>> =>
  async (dispatch) => {
    const since = dispatch(fetchMissedSince());
    const read = since ? readSent(since) : readCompleted();
    const [done, open] = await Promise.all([dispatch(read), dispatch(loadTicketData())]);
    const gone = since ? await dispatch(readGone(held, done)) : [];
    dispatch(announceMissed([...done, ...gone]));
    dispatch(dropCancelled()).catch(ignore);
    return open;
  };

/** After a short outage, only what was sent meanwhile is asked for: the last 150 orders are a megabyte. */
const readSent =
  (since: Time): Thunk<Promise<TicketRecord[]>> =>
  (_, getState) =>
    whileBound(getState, fetchTicketsSince(since + officeTime() - Date.now() - 10_000));

/** Those of the `held` that are open no more: more may have been sent of them, too. */
const readGone =
  (held: TicketRecord[], found: TicketRecord[]): Thunk<Promise<TicketRecord[]>> =>
  async (_, getState) => {
    const known = new Set([...found, ...getState().tickets.data].map(({ ID }) => ID));
    const read = ({ UNIQUE_ID }: TicketRecord) => whileBound(getState, fetchTicket(UNIQUE_ID)).catch(passRefusal);
    const gone = await Promise.all(held.filter(({ ID }) => !known.has(ID)).map(read));
    return gone.filter((ticket) => !!ticket);
  };

/**
 * The tickets that were completed last, until one is among them that this device knows or nobody waits for. Those that
 * complete themselves are open no more.
 */
const readCompleted = (): Thunk<Promise<TicketRecord[]>> => async (dispatch, getState) => {
  const isNew = !getState().hardware.announcedSends;
  const isKnown = (ticket: TicketRecord) =>
    officeTime() - ticket.DATE_CREATED > PATIENCE || dispatch(fetchSend(ticket)) !== undefined;
  for (let count = 150; ; count *= 4) {
    const done = await whileBound(getState, fetchCompletedTickets(count));
    if (done.length < count || isNew || done.some(isKnown)) return done;
  }
};

/**
 * Rings and prints what was missed, the oldest first. What is older than ten minutes somebody may have noticed without its
 * slip: whether it is still wanted, `LateSlips` asks. For a device that has just been bound, all that it finds was there
 * before.
 */
export const announceMissed =
  (done: TicketRecord[] = []): Thunk =>
  (dispatch, getState) => {
    const isNew = !getState().hardware.announcedSends;
    const { data } = getState().tickets;
    const open = new Set(data.map(({ ID }) => ID));
    const closed = done.filter(({ ID }) => !open.has(ID)).reverse();
    for (const ticket of closed) if (isVoided(ticket)) dispatch(cancelSlips(ticket));
    // A merge or a split takes lines to another ticket together with their batch. If that was missed, it is so in both.
    const isMoved = dispatch(findBatches());
    const late: TicketRecord[] = [];
    for (const send of [...closed, ...data].flatMap(sendsOf)) {
      if (dispatch(fetchSend(send))) continue;
      const isMissed = !isNew && !isMoved(send) && isStillToMake(send);
      const isLate = isMissed && officeTime() - sentTime(send) >= 10 * MINUTE;
      if (isLate && isPrintedHere(send, isUnpaid(send))) {
        dispatch(noteSend(send, "late"));
        late.push(send);
      } else if (isMissed && !isLate) {
        dispatch(noteSend(send, "announced"));
        dispatch(ring(send));
        dispatch(printMissed(send));
      } else dispatch(noteSend(send, "found"));
    }
    dispatch(markWhole(true));
    if (isNew) dispatch(updateAnnouncedSends([]));
    if (late.length > 0) dispatch(updateLateSends([...getState().hardware.lateSends, ...late]));
    dispatch(saveSends());
  };

/** Prints late sends after all. */
export const printLate =
  (sends: TicketRecord[]): Thunk =>
  (dispatch) => {
    for (const send of sends) dispatch(printMissed(send));
    dispatch(dismissLate(sends));
  };

export const dismissLate =
  (sends: TicketRecord[]): Thunk =>
  (dispatch) => {
    for (const send of sends) dispatch(noteSend(send, "found"));
    dispatch(saveSends());
  };

const printMissed = (send: TicketRecord): Thunk => print(send, isUnpaid(send), sentBatches(send).length > 1);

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

/** The ticket as it was at each of its sends. */
function sendsOf(ticket: TicketRecord): TicketRecord[] {
  if (!ticket.DATE_SENT) return [];
  const sent = sentBatches(ticket);
  const earlier = sent.slice(0, -1).map((_, at) => {
    const BATCHES = sent.slice(0, at + 1);
    const ITEMS = (ticket.savedItems ?? ticket.ITEMS).filter((line) => BATCHES.some(({ ID }) => ID === line.BATCH_ID));
    return { ...ticket, BATCHES, ITEMS, savedItems: undefined };
  });
  return [...earlier, ticket];
}
