import { AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY, deleteItemAsync, getItemAsync, setItemAsync } from "expo-secure-store";
import type { KeyValueStore } from "./contracts";

/** A tablet that is made from another one's backup is another device. */
const ONLY_HERE = { keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

/** For credentials: encrypted by the system. On iOS it outlives the app. */
export const secureStorage: KeyValueStore = {
  get: getItemAsync,
  set: (key, text) => setItemAsync(key, text, ONLY_HERE),
  remove: deleteItemAsync,
};
