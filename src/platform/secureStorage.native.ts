import { deleteItemAsync, getItemAsync, setItemAsync } from "expo-secure-store";
import type { KeyValueStore } from "./contracts";

/** For credentials: encrypted by the system. On iOS it outlives the app. */
export const secureStorage: KeyValueStore = { get: getItemAsync, set: setItemAsync, remove: deleteItemAsync };
