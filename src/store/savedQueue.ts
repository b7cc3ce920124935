import { logException } from "@/backoffice/log";
import { fileStorage } from "@/platform/fileStorage";
import type { JournalEntry } from "@/records/checkout";
import { stampKey } from "@/records/staff";
import { parseIdDict, uniqueBy } from "@/values/lists";
import { salvageJson } from "@/values/salvageJson";
import type { OfflineState } from "./slices/offline";

/** What a location has sold and clocked offline. Nobody could bring it back: it is never erased. */
export type OfflineQueue = Pick<OfflineState, (typeof LISTS)[number] | "crypt">;

const LISTS = ["tickets", "timecards", "paymentIntents", "journal"] as const;

export const isEmpty = (queue: OfflineQueue): boolean => LISTS.every((list) => queue[list].length === 0);

/** One queue of several, the oldest first. What stands in two counts once, and what is no record not at all. */
export function joinQueues(queues: (Partial<OfflineQueue> & FormerLists)[]): OfflineQueue {
  const all = <Item>(of: (queue: Partial<OfflineQueue> & FormerLists) => Item[] | undefined) =>
    whole(queues.flatMap((queue) => of(queue) ?? []));
  const tickets = all(({ tickets }) => tickets);
  const timecards = all(({ timecards }) => timecards);
  const paymentIntents = all(({ paymentIntents }) => paymentIntents);
  const journal = all((queue) => [...readFormerLists(queue), ...(queue.journal ?? [])]);
  return {
    tickets: Object.values(parseIdDict(tickets, "UNIQUE_ID")),
    timecards: [...new Map(timecards.map((stamp) => [stampKey(stamp), stamp])).values()],
    paymentIntents: uniqueBy(paymentIntents, "id"),
    journal: uniqueBy(journal, "uniqueID"),
    crypt: queues.findLast(({ crypt }) => crypt)?.crypt ?? null,
  };
}

/** What versions before 1.12 have saved of sales whose end nobody knew. */
export interface FormerLists {
  heldCards?: { id: string; amount?: number; ticketID: number | null; uniqueID: string | null }[];
  strayTickets?: { UNIQUE_ID: string }[];
  sentSales?: { UNIQUE_ID: string }[];
}

/** Laid over what was read, so that they aren't saved again. */
export const NO_FORMER_LISTS: FormerLists = { heldCards: undefined, strayTickets: undefined, sentSales: undefined };

function readFormerLists({ heldCards, strayTickets, sentSales }: FormerLists): JournalEntry[] {
  const entries = new Map<string, JournalEntry>();
  const note = (uniqueID: string, fields: Partial<JournalEntry>) =>
    entries.set(uniqueID, { ...entries.get(uniqueID), ...fields, uniqueID });
  for (const { UNIQUE_ID } of whole(sentSales)) note(UNIQUE_ID, { isSent: true });
  for (const { UNIQUE_ID } of whole(strayTickets)) note(UNIQUE_ID, { isDropped: true });
  for (const { id, amount, ticketID, uniqueID } of whole(heldCards)) {
    const sale = uniqueID ?? id;
    note(sale, { ticketID, cards: [...(entries.get(sale)?.cards ?? []), { id, amount }] });
  }
  return [...entries.values()];
}

const whole = <Item>(list?: Item[]) => (list ?? []).filter((item) => item && typeof item === "object");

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
