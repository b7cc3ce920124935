import { once } from "@/values/once";
import type { Seal } from "./contracts";
import { openDatabase } from "./fileStorage.web";

const ALGORITHM = "AES-GCM";
const IV = 12;

/** The browser uses this key for the page, and shows it to nobody: not to the page either. */
async function loadKey(): Promise<CryptoKey> {
  const make = () => crypto.subtle.generateKey({ name: ALGORITHM, length: 256 }, false, ["encrypt", "decrypt"]);
  if (typeof indexedDB === "undefined") return make();
  const held = await openDatabase<CryptoKey | undefined>("seal", "readonly", (values) => values.get(0));
  if (held) return held;
  const made = await make();
  await openDatabase("seal", "readwrite", (values) => values.put(made, 0));
  return made;
}

const fetchKey = once(loadKey);

/** Null on a page that doesn't come encrypted itself: browsers have no keys for it. */
export const seal: Seal | null = globalThis.crypto?.subtle
  ? {
      async close(text) {
        const iv = crypto.getRandomValues(new Uint8Array(IV));
        const data = await crypto.subtle.encrypt(
          { name: ALGORITHM, iv },
          await fetchKey(),
          new TextEncoder().encode(text),
        );
        return btoa(Array.from([...iv, ...new Uint8Array(data)], (byte) => String.fromCharCode(byte)).join(""));
      },
      async open(sealed) {
        const bytes = Uint8Array.from(atob(sealed), (character) => character.charCodeAt(0));
        const [iv, data] = [bytes.slice(0, IV), bytes.slice(IV)];
        return new TextDecoder().decode(await crypto.subtle.decrypt({ name: ALGORITHM, iv }, await fetchKey(), data));
      },
    }
  : null;
