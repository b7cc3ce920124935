import type { KeyValueStore } from "./contracts";

/** What stands in for a device's storage in plain Node. */
export function memoryStore(): KeyValueStore {
  const texts = new Map<string, string>();
  return {
    get: async (key) => texts.get(key) ?? null,
    set: async (key, value) => void texts.set(key, value),
    remove: async (key) => void texts.delete(key),
  };
}
