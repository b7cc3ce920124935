import { fileStorage } from "@/platform/fileStorage";
import { ignore } from "@/values/ignore";
import { asideKey, asides, joinQueues, type OfflineQueue, readQueues, tellUnreadable } from "./savedQueue";
import { saveNow } from "./savedState";

/**
 * Keeps a location's unsent work when the device leaves it. Call it before the slice is emptied; the emptied slice is
 * saved only after this copy, also when nobody waits for the result.
 */
export function setAside(location: number, queue: OfflineQueue): Promise<void> {
  asides.push({ location, queue });
  return saveNow("offline");
}

/**
 * Hands over what was set aside for this location, the oldest first. `put` adds it to the `offline` slice; the copy
 * goes once that is saved. The same sale may come twice.
 */
export async function takeAside(location: number, put: (queue: OfflineQueue) => void): Promise<void> {
  if (asides.length > 0) await saveNow("offline").catch(ignore); // it may be on its way there
  const key = asideKey(location);
  const file = await readQueues(key).catch(ignore);
  if (file === undefined || file?.isDamaged) tellUnreadable();
  if (!file) return;
  put(joinQueues(file.queues));
  try {
    const text = await fileStorage.get(key);
    await saveNow("offline");
    if ((await fileStorage.get(key)) === text) await fileStorage.remove(key);
  } catch {} // then it is handed over once more
}
