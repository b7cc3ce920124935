/*
 * Keeps texts in localStorage, whose errors, such as a full quota, become rejected promises;
 * without a document, a memory store serves.
 */
import type { KeyValueStore } from "./contracts";
import { memoryStore } from "./memoryStore";

/** Small texts that outlive a restart. */
export const storage: KeyValueStore =
  typeof document === "undefined"
    ? memoryStore()
    : {
        get: async (key) => localStorage.getItem(key),
        set: async (key, value) => localStorage.setItem(key, value),
        remove: async (key) => localStorage.removeItem(key),
      };
