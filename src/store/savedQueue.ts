import { logException } from "@/backoffice/log";
import { fileStorage } from "@/platform/fileStorage";
import { stampKey } from "@/records/staff";
import { parseIdDict, uniqueBy } from "@/values/lists";
import { salvageJson } from "@/values/salvageJson";
import type { OfflineState } from "./slices/offline";

/** What a location has sold and clocked offline. Nobody could bring it back: it is never erased. */
export type OfflineQueue = Pick<OfflineState, (typeof LISTS)[number] | "crypt">;

const LISTS = ["tickets", "timecards", "paymentIntents", "heldCards", "strayTickets", "sentSales"] as const;

export const isEmpty = (queue: OfflineQueue): boolean => LISTS.every((list) => queue[list].length === 0);

/** One queue of several, the oldest first. What stands in two counts once, and what is no record not at all. */
export function joinQueues(queues: Partial<OfflineQueue>[]): OfflineQueue {
  const all = <Item>(of: (queue: Partial<OfflineQueue>) => Item[] | undefined) =>
    queues.flatMap((queue) => of(queue) ?? []).filter((item) => item && typeof item === "object");
  const tickets = all(({ tickets }) => tickets);
  const timecards = all(({ timecards }) => timecards);
  const paymentIntents = all(({ paymentIntents }) => paymentIntents);
  const heldCards = all(({ heldCards }) => heldCards);
  const strayTickets = all(({ strayTickets }) => strayTickets);
  const sentSales = all(({ sentSales }) => sentSales);
  return {
    tickets: Object.values(parseIdDict(tickets, "UNIQUE_ID")),
    timecards: [...new Map(timecards.map((stamp) => [stampKey(stamp), stamp])).values()],
    paymentIntents: uniqueBy(paymentIntents, "id"),
    heldCards: uniqueBy(heldCards, "id"),
    strayTickets: uniqueBy(strayTickets, "UNIQUE_ID"),
    sentSales: uniqueBy(sentSales, "UNIQUE_ID"),
    crypt: queues.findLast(({ crypt }) => crypt)?.crypt ?? null,
  };
}

interface QueueFile {
  /** What could be read. */
  queues: Partial<OfflineState>[];
  isDamaged: boolean;
}

/**
 * Reads a file of one queue or several; null when there is none. Of a damaged one it gives the sales and punches that
 * are whole, and keeps a copy, so that it may be written over. Fails when the device can't read it, or keep that copy.
 */
export async function readQueues(key: string): Promise<QueueFile | null> {
  const text = await fileStorage.get(key).catch(() => fileStorage.get(key));
  if (text === null) return null;
  const toQueues = (read: unknown) => [read].flat().filter((queue) => queue && typeof queue === "object") as object[];
  try {
    return { queues: toQueues(JSON.parse(text)), isDamaged: false };
  } catch (error) {
    logException("POS_RESTORE_STATE_FAILURE", error, "fatal", { SLICE: key });
    await fileStorage.set(`${key}-unreadable-${Date.now()}`, text);
    return { queues: toQueues(salvageJson(text, text.startsWith("[") ? 3 : 2)), isDamaged: true };
  }
}
