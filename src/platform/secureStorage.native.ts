import { AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY, deleteItemAsync, getItemAsync, setItemAsync } from "expo-secure-store";
import { asyncTimeout } from "@/values/wait";
import type { KeyValueStore } from "./contracts";

/** A tablet that is made from another one's backup is another device. */
const HERE = { keychainService: "this-device", keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

/** For credentials: encrypted by the system. On iOS it outlives the app. Those of versions before 1.12 move here. */
export const secureStorage: KeyValueStore = {
  get: (key) => patiently(async () => (await getItemAsync(key, HERE)) ?? (await getItemAsync(key))),
  async set(key, text) {
    await setItemAsync(key, text, HERE);
    await deleteItemAsync(key);
  },
  async remove(key) {
    await deleteItemAsync(key, HERE);
    await deleteItemAsync(key);
  },
};

/** Android's key store fails now and then, most of all while the tablet starts: it has some seconds to come back. */
async function patiently<Found>(read: () => Promise<Found>): Promise<Found> {
  for (let pause = 100; pause < 5000; pause *= 2) {
    try {
      return await read();
    } catch {
      await asyncTimeout(pause);
    }
  }
  return read();
}
