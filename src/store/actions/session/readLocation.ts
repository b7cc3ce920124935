import { HOUR, MINUTE, type Time } from "@/records/common";
import type { LocationCache } from "@/records/location";
import { loadUnderEvents } from "@/store/outlastingLoads";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { type ReceiptState, updateReceipt } from "@/store/slices/receipt";
import { readWhole } from "@/store/whileBound";
import { layOver, takeLocation } from "./takeLocation";

/**
 * A menu is large, and the line is somebody's phone contract. What no event tells, such as who was let go, or what lies on a
 * register page, is known everywhere by the next morning.
 */
export const HOLDS_MS = 12 * HOUR;

/** A line that goes on breaking costs one reading in this time. Of an outage that was no longer, the orders are soon told. */
const SHORT = 10 * MINUTE;

/** How far the store follows what the back office tells by events. */
const following = perStore(() => ({
  /** Nothing may have been missed since the location was read. */
  isCurrent: true,
  isLineDown: false,
  /** When the line last gave a sign of life. */
  heard: 0,
  /** Since when events may have been missed before the line last came back; 0 where that was long ago. */
  missedSince: 0,
  /** When the last reading began; 0 if it failed. */
  read: 0,
  /** The latest one that began since the line last broke or came back. */
  reading: undefined as Promise<void> | undefined,
  /** Readings are numbered: a reply that a later one has overtaken is of no use. */
  asked: 0,
  taken: 0,
}));

/** The line on which events come has broken, or stands again: what happened before that came by none. */
export const noteOutage =
  (isLineDown: boolean): Thunk =>
  (_, getState) => {
    const line = following(getState);
    Object.assign(line, { isLineDown, isCurrent: false, reading: undefined });
    if (isLineDown) return;
    line.missedSince = isWithin(SHORT, line.heard) ? line.heard : 0;
    line.heard = Date.now();
  };

/** The line gives signs of life all the time: a tablet that sleeps learns only when it wakes that it has none. */
export const noteLine = (): Thunk => (_, getState) => {
  const line = following(getState);
  if (!line.isLineDown) line.heard = Date.now();
};

/** Since when events may have been missed before the line last came back; 0 at the start, and after a long outage. */
export const fetchMissedSince = (): Thunk<Time> => (_, getState) => following(getState).missedSince;

/** Whether the location is to be read again: after each break of the line, and now and then. */
export const isOutdated = (): Thunk<boolean> => (_, getState) => {
  const { isCurrent, read } = following(getState);
  return !isWithin(isCurrent ? HOLDS_MS : SHORT, read);
};

const isWithin = (ms: number, since: Time) => Math.abs(Date.now() - since) < ms;

/**
 * Resolves once the store holds what happened during the last outage. For whoever saves a whole record or map: sent
 * from one that missed a change, it would undo that for the whole location. Where a small request tells that record, hand it
 * in.
 */
export const untilCaughtUp =
  (read: Thunk<Promise<void>> = joinReading()): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!following(getState).isCurrent) await dispatch(read);
  };

/** The reading that is under way, if it covers the last outage; else a new one. */
export const joinReading = (): Thunk<Promise<void>> => (dispatch, getState) =>
  following(getState).reading ?? dispatch(readLocation());

/** Reads all records of the location, and lays them over the store. */
export const readLocation = (): Thunk<Promise<void>> => (dispatch, getState) => {
  const line = following(getState);
  line.read = Date.now();
  const reading = dispatch(read(++line.asked))
    .then(
      () => {
        if (line.reading === reading) line.isCurrent = !line.isLineDown;
      },
      (failure) => {
        line.read = 0;
        throw failure;
      },
    )
    .finally(() => {
      if (line.reading === reading) line.reading = undefined;
    });
  line.reading = reading;
  return reading;
};

const read =
  (turn: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const before = getState();
    const line = following(getState);
    const load = () => readWhole<Partial<LocationCache> | undefined>(getState, "partner/cache?FORCE_FULL=true");
    await dispatch(
      loadUnderEvents(load, (cache) => {
        if (turn < line.taken) return;
        line.taken = turn;
        dispatch(takeLocation(before, cache ?? {}));
      }),
    );
    await dispatch(fetchReceiptData());
  };

/** Loads what prints receipt templates where. */
export const fetchReceiptData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState();
  const cache = await readWhole<Partial<ReceiptState> | undefined>(getState, "receipts/cache");
  const { lists } = layOver(before, getState());
  dispatch(updateReceipt(lists("receipt", cache ?? {}, "receipts", "printers", "devices", "drawers")));
};
