import { loadUnderEvents } from "@/store/outlastingLoads";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { type ReceiptState, updateReceipt } from "@/store/slices/receipt";
import { readWhole } from "@/store/whileBound";
import { type LocationCache, layOver, takeLocation } from "./takeLocation";

/** How far the store follows what the back office tells by events. */
const following = perStore(() => ({
  /** Nothing may have been missed since the location was read. */
  isCurrent: true,
  isLineDown: false,
  /** The latest one that began since the line last broke or came back. */
  reading: undefined as Promise<void> | undefined,
  /** Readings are numbered: a reply that a later one has overtaken is of no use. */
  asked: 0,
  taken: 0,
}));

/** The line on which events come has broken, or stands again: what happened before that came by none. */
export const noteOutage =
  (isLineDown: boolean): Thunk =>
  (_, getState) =>
    void Object.assign(following(getState), { isLineDown, isCurrent: false, reading: undefined });

/**
 * Resolves once the store holds what happened during the last outage. For whoever saves a whole record or map: sent
 * from one that missed a change, it would undo that for the whole location.
 */
export const untilCaughtUp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  if (!following(getState).isCurrent) await dispatch(joinReading());
};

/** The reading that is under way, if it covers the last outage; else a new one. */
export const joinReading = (): Thunk<Promise<void>> => (dispatch, getState) =>
  following(getState).reading ?? dispatch(readLocation());

/** Reads all records of the location, and lays them over the store. */
export const readLocation = (): Thunk<Promise<void>> => (dispatch, getState) => {
  const line = following(getState);
  const reading = dispatch(read(++line.asked))
    .then(() => {
      if (line.reading === reading) line.isCurrent = !line.isLineDown;
    })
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
