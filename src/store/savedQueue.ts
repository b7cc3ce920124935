import { logException } from "@/backoffice/log";
import { fileStorage } from "@/platform/fileStorage";
import { seal } from "@/platform/seal";
import type { JournalEntry, OfflineTicket } from "@/records/checkout";
import { type OfflineTimeStamp, stampKey } from "@/records/staff";
import { ignore } from "@/values/ignore";
import { parseIdDict, uniqueBy } from "@/values/lists";
import { once } from "@/values/once";
import { perObject } from "@/values/perObject";
import { salvageJson } from "@/values/salvageJson";
import type { OfflineState } from "./slices/offline";
import { tellCashier } from "./tellCashier";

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
interface FormerLists {
  heldCards?: { id: string; amount?: number; ticketID: number | null; uniqueID: string | null }[];
  strayTickets?: { UNIQUE_ID: string }[];
  sentSales?: { UNIQUE_ID: string }[];
}

/** Laid over what was read, so that they aren't saved again. */
const NO_FORMER_LISTS: FormerLists = { heldCards: undefined, strayTickets: undefined, sentSales: undefined };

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

// --- Its files

/** Where the queue is written while the device can't read its usual file, which must not be written over then. */
const SPARE = "offline-spare";
const files = { isUsualUnread: false, hasSpare: false };

export async function readOffline() {
  const [usual, spare] = await Promise.all([readQueues("offline").catch(ignore), readQueues(SPARE).catch(() => null)]);
  Object.assign(files, { isUsualUnread: usual === undefined, hasSpare: spare !== null });
  const queues = [usual, spare].flatMap((file) => file?.queues ?? []);
  const isDamaged = !!(usual?.isDamaged || spare?.isDamaged);
  const offline: Partial<OfflineState> = Object.assign({}, ...queues, joinQueues(queues), NO_FORMER_LISTS);
  return { offline, isLost: isDamaged || files.isUsualUnread, isStale: isDamaged || files.hasSpare };
}

/** Writes the queue as it is once those of other locations lie on the device. */
export async function writeOffline(getQueue: () => OfflineState): Promise<void> {
  await writeAsides();
  const { tickets, ...rest } = getQueue();
  const others = { ...rest, timecards: await sealPins(rest.timecards), journal: rest.journal.map(leanEntry) };
  const sales = tickets.flatMap((sale, at) => (at > 0 ? [",", writeSale(sale)] : writeSale(sale)));
  // Put together at once: each further step would copy all of it.
  const text = [JSON.stringify(others).slice(0, -1), ',"tickets":[', ...sales, "]}"].join("");
  if (files.isUsualUnread) return fileStorage.set(SPARE, text, true);
  await fileStorage.set("offline", text, true);
  if (files.hasSpare) await fileStorage.remove(SPARE);
  files.hasSpare = false;
}

/** Each sale as it is written. It waits unchanged while others come and go. */
const writeSale = perObject((sale: OfflineTicket) => JSON.stringify(withoutProducts(sale)));

/** The lines of a sale hold their products, many times larger than themselves. What is rung up needs them no more. */
export const withoutProducts = <Sale extends Pick<OfflineTicket, "ITEMS">>(sale: Sale): Sale => ({
  ...sale,
  ITEMS: sale.ITEMS?.map(({ product: _, ...line }) => line),
});

const leanEntry = ({ paid, order, ...entry }: JournalEntry): JournalEntry => ({
  ...entry,
  ...(paid && { paid: withoutProducts(paid) }),
  ...(order && { order: withoutProducts(order) }),
});

export const tellUnreadable = () =>
  tellCashier(
    "Offline Orders May Be Missing",
    "Some of the orders and clock punches that were saved on this device could not be read. What could be read still waits to be sent, and a copy of the rest stays on the device. Please check them against your till.",
  );

// --- Queues of other locations

export const asideKey = (location: number) => `queue-${location}`;
/** Those on their way to the device. */
export const asides: { location: number; queue: OfflineQueue }[] = [];

async function writeAsides(): Promise<void> {
  while (asides[0]) {
    const { location, queue } = asides[0];
    const earlier = await readQueues(asideKey(location));
    const queues = [...(earlier?.queues ?? []), queue].map(async (each) => ({
      ...each,
      timecards: await sealPins(each.timecards),
    }));
    await fileStorage.set(asideKey(location), JSON.stringify(await Promise.all(queues)), true);
    if (earlier?.isDamaged) tellUnreadable();
    asides.shift();
  }
}

// --- What they hold

/**
 * Reads a file of one queue or several; null when there is none. Of a damaged one it gives the sales and punches that
 * are whole, and keeps a copy, so that it may be written over. Fails when the device can't read it, or keep that copy.
 */
export async function readQueues(key: string) {
  const text = await fileStorage.get(key).catch(() => fileStorage.get(key));
  if (text === null) return null;
  const toQueues = (read: unknown) => Promise.all((whole([read].flat()) as Partial<OfflineState>[]).map(openPins));
  try {
    return { queues: await toQueues(JSON.parse(text)), isDamaged: false };
  } catch (error) {
    logException("POS_RESTORE_STATE_FAILURE", error, "fatal", { SLICE: key });
    await fileStorage.set(`${key}-unreadable-${Date.now()}`, text);
    return { queues: await toQueues(salvageJson(text, text.startsWith("[") ? 3 : 2)), isDamaged: true };
  }
}

/** A punch as it lies on the device. One of an older version has its PIN as it was typed. */
type SavedStamp = Omit<OfflineTimeStamp, "PIN"> & { PIN?: string; SEALED_PIN?: string };

/** The queue is written with every sale, and each PIN is sealed once. */
const sealerOf = perObject((stamp: OfflineTimeStamp) =>
  once(async (): Promise<SavedStamp> => {
    if (!seal || "SEALED_PIN" in stamp) return stamp;
    const { PIN, ...rest } = stamp;
    return { ...rest, SEALED_PIN: await seal.close(PIN) };
  }),
);

const sealPin = (stamp: OfflineTimeStamp): Promise<SavedStamp> =>
  sealerOf(stamp)().catch((error) => {
    logException("POS_SEAL_PIN_FAILURE", error);
    return stamp; // or the sales beside it would not be saved either
  });

const sealPins = (stamps: OfflineTimeStamp[] = []) => Promise.all(stamps.map(sealPin));

async function openPins(queue: Partial<OfflineState>): Promise<Partial<OfflineState>> {
  if (!Array.isArray(queue.timecards)) return queue;
  const stamps = whole(queue.timecards as SavedStamp[]).map(async ({ SEALED_PIN, PIN = "", ...stamp }) => {
    if (SEALED_PIN === undefined || !seal) return { ...stamp, PIN };
    const open = await seal.open(SEALED_PIN).catch((error) => void logException("POS_SEAL_PIN_FAILURE", error));
    if (open === undefined) return { ...stamp, PIN, SEALED_PIN }; // the next start may read it
    return { ...stamp, PIN: open };
  });
  return { ...queue, timecards: await Promise.all(stamps) };
}
