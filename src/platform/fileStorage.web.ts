import type { FileStorage } from "./contracts";
import { memoryStore } from "./memoryStore";

/** Large texts. Each has a database of its own, so that a small one never waits for a large one to be written. */
export const fileStorage: FileStorage =
  typeof indexedDB === "undefined"
    ? memoryStore()
    : {
        get: async (key) => (await openDatabase<string | undefined>(key, "readonly", (texts) => texts.get(0))) ?? null,
        set: async (key, value, isForced) =>
          void (await openDatabase(key, "readwrite", (texts) => texts.put(value, 0), isForced ? "strict" : "default")),
        remove: async (key) => void (await openDatabase(key, "readwrite", (texts) => texts.delete(0))),
      };

const databases: Record<string, Promise<IDBDatabase> | undefined> = {};

function open(key: string): Promise<IDBDatabase> {
  const opening = new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(`saved-${key}`, 1);
    request.onupgradeneeded = () => request.result.createObjectStore("texts");
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
  opening.catch(() => delete databases[key]); // the next one tries again
  databases[key] = opening;
  return opening;
}

/** Asks for the one value that is kept under this name. */
export async function openDatabase<Result>(
  key: string,
  mode: IDBTransactionMode,
  ask: (values: IDBObjectStore) => IDBRequest<Result>,
  durability: IDBTransactionDurability = "default",
): Promise<Result> {
  const database = await (databases[key] ?? open(key));
  return new Promise((resolve, reject) => {
    const transaction = database.transaction("texts", mode, { durability });
    const request = ask(transaction.objectStore("texts"));
    const done = () => resolve(request.result);
    if (mode === "readonly") request.onsuccess = done;
    else {
      transaction.commit(); // at once: the page may be about to close
      transaction.oncomplete = done;
    }
    transaction.onabort = () => reject(transaction.error ?? request.error);
  });
}
