// The sends to the kitchen that this device knows. Each is rung and printed here once, however often it is told and
// read, whichever ticket a merge or a split gives it to, and whatever becomes of the line and the app meanwhile.
import { isItem } from "@/devices/printing/printerFilters";
import { type LineItem, sentBatches, type TicketRecord } from "@/records/tickets";
import { NEWS_MS } from "@/store/newsTime";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { dropSlips, updateAnnouncedSends, updateLateSends } from "@/store/slices/hardware";

interface Send {
  /**
   * - found: among the tickets that were read, or known from before a restart. Its own event may yet come.
   * - silent: told by an event, without sound and slip. It may be sent aloud the next moment.
   * - due: its slip starts in a moment. When the app ends before, it is missing.
   * - late: missed for so long that `LateSlips` asks whether it is still wanted.
   * - announced: it has rung here, and printed what it had to.
   */
  state: "found" | "silent" | "due" | "late" | "announced";
  /** Since when. */
  time: number;
  /** What it brought. */
  items: string[];
  /** It was told as a batch: the slip that is told of next is its own. */
  isBatch?: boolean;
}

/**
 * By ticket and batch: every send makes a batch. The store has a copy of what a restart has to know, since to save that takes
 * its time.
 */
const memory = perStore(() => ({ sends: null as Map<string, Send> | null, isWhole: true }));

const fetchSends = (): Thunk<Map<string, Send>> => (_, getState) => {
  const known = (key: string): [string, Send] => [key, { state: "found", time: 0, items: [] }];
  memory(getState).sends ??= new Map(getState().hardware.announcedSends?.map(known));
  return memory(getState).sends!;
};

const keyOf = (ticket: TicketRecord) => `${ticket.ID}/${sentBatches(ticket).at(-1)?.ID}`;

/** What has become of a ticket's latest send. */
export const fetchSend =
  (ticket: TicketRecord): Thunk<Send | undefined> =>
  (dispatch) =>
    dispatch(fetchSends()).get(keyOf(ticket));

/** Whether a ticket's latest send was announced here, or is about to be. */
export const hasRung =
  (ticket: TicketRecord): Thunk<boolean> =>
  (dispatch) =>
    !["found", "silent", undefined].includes(dispatch(fetchSend(ticket))?.state);

export const isSameSend = (a: TicketRecord, b: TicketRecord): boolean => keyOf(a) === keyOf(b);

export const noteSend =
  (ticket: TicketRecord, state: Send["state"]): Thunk<Send> =>
  (dispatch) => {
    const sends = dispatch(fetchSends());
    const send = { state, time: Date.now(), items: nameItems(ticket) };
    sends.set(keyOf(ticket), send);
    if (sends.size > 10_000) sends.delete(sends.keys().next().value!);
    return send;
  };

/** Whether nobody waits for its slip any more. */
export const isSettled = ({ state }: Send) => state !== "due" && state !== "late";

/** From now on a restart knows them, too. */
export const saveSends = (): Thunk => (dispatch, getState) => {
  const { announcedSends, lateSends } = getState().hardware;
  if (!announcedSends) return; // the location's tickets have not been read yet
  const sends = dispatch(fetchSends());
  const settled = [...sends].filter(([, send]) => isSettled(send)).map(([key]) => key);
  dispatch(updateAnnouncedSends(settled.slice(-2000))); // more than half a day's
  const late = lateSends.filter((send) => sends.get(keyOf(send))?.state === "late");
  if (late.length < lateSends.length) dispatch(updateLateSends(late));
};

/** While the line stands again and the tickets have not been read yet, nobody knows what was sent meanwhile. */
export const markWhole =
  (isWhole: boolean): Thunk =>
  (_, getState) => {
    memory(getState).isWhole = isWhole;
  };

/** Whether it was split off a ticket whose send was missed here. */
export const isPartOfMissed =
  (ticket: TicketRecord): Thunk<boolean> =>
  (dispatch, getState) =>
    (!memory(getState).isWhole || dispatch(sharesSend(ticket))) && !dispatch(findBatches())(ticket);

/** Tells whether the latest batch of a ticket is known by now, whichever ticket it came with. */
export const findBatches = (): Thunk<(ticket: TicketRecord) => boolean> => (dispatch) => {
  const batches = new Set([...dispatch(fetchSends()).keys()].map((key) => key.split("/")[1]));
  return (ticket) => sentBatches(ticket).length > 0 && batches.has(String(sentBatches(ticket).at(-1)?.ID));
};

/** Whether a merge or a split has taken lines of the ticket's latest send to another one. */
export const sharesSend =
  (ticket: TicketRecord): Thunk<boolean> =>
  (_, getState) => {
    const batch = sentBatches(ticket).at(-1)?.ID;
    return getState().tickets.data.some(
      ({ ID, BATCHES }) => ID !== ticket.ID && BATCHES?.some((other) => other.ID === batch),
    );
  };

/** Whether a merge has taken what was sent of a ticket, by its `ID`, to one that is open. */
export const livesOn =
  (id: number): Thunk<boolean> =>
  (dispatch, getState) => {
    const sends = dispatch(fetchSends());
    return getState().tickets.data.some((ticket) =>
      sentBatches(ticket).some((batch) => sends.has(`${id}/${batch.ID}`)),
    );
  };

/**
 * Whether the news is that of a send which has been announced: an event can be doubled, or cross with the tickets being
 * loaded. A send that has made no new batch is told from an echo by what it adds.
 */
export const isEcho =
  (ticket: TicketRecord): Thunk<boolean> =>
  (dispatch) => {
    const known = dispatch(fetchSend(ticket));
    if ((known?.state !== "announced" && known?.state !== "due") || Math.abs(Date.now() - known.time) >= NEWS_MS)
      return false;
    return nameItems(ticket).every((item) => known.items.includes(item));
  };

const nameItems = (ticket: TicketRecord) => latestItems(ticket).map(({ ID, QUANTITY }) => `${QUANTITY}x ${ID}`);

/** What its latest send has brought, as far as that is known. */
export function latestItems(ticket: TicketRecord): LineItem[] {
  const earlier = sentBatches(ticket).slice(0, -1);
  return itemsOf(ticket).filter(({ BATCH_ID }) => !earlier.some(({ ID }) => ID === BATCH_ID));
}

/** Lines that are being rung up here aren't the kitchen's yet. */
export const itemsOf = ({ savedItems, ITEMS }: TicketRecord) => (savedItems ?? ITEMS ?? []).filter(isItem);

/** Nobody is to make a ticket any more. What a merge or a split has given to another one is still wanted. */
export const cancelSlips =
  (ticket: TicketRecord): Thunk =>
  (dispatch) => {
    for (const [key, send] of dispatch(fetchSends())) {
      if (send.state === "due" && key.startsWith(`${ticket.ID}/`)) send.state = "silent";
    }
    setTimeout(() => {
      if (!dispatch(sharesSend(ticket))) dispatch(dropSlips(ticket));
    }, 100);
  };
