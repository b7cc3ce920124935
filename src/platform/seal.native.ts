/*
 * Encrypts texts with AES-GCM on a tablet, and opens them again. `close` and `open` share one key,
 * which is made at first need and kept as hex in secure storage. A sealed text is Base64 of the
 * IV, the tag and the encrypted bytes, in that order.
 */
import type Forge from "node-forge";
import { once } from "@/values/once";
import type { Seal } from "./contracts";
import { getRandomValues } from "./random";
import { secureStorage } from "./secureStorage";

const NAME = "seal";
const [IV, TAG] = [12, 16];

const openLibrary = (): typeof Forge => {
  require("node-forge/lib/aes");
  return require("node-forge/lib/forge");
};

const makeBytes = (count: number) => String.fromCharCode(...getRandomValues(new Uint8Array(count)));

async function loadKey(): Promise<string> {
  const { util } = openLibrary();
  const held = await secureStorage.get(NAME);
  if (held) return util.hexToBytes(held);
  const made = makeBytes(32);
  // Stored before it is handed out: if storing fails, nothing gets sealed with a key that would be
  // lost.
  await secureStorage.set(NAME, util.bytesToHex(made));
  return made;
}

/** The key lies in the device's secure storage, which takes no long texts itself. */
const fetchKey = once(loadKey);

export const seal: Seal | null = {
  async close(text) {
    const { cipher, util } = openLibrary();
    // New for each text, since GCM is broken by using an IV twice with one key.
    const iv = makeBytes(IV);
    const work = cipher.createCipher("AES-GCM", await fetchKey());
    work.start({ iv });
    work.update(util.createBuffer(util.encodeUtf8(text)));
    work.finish();
    return util.encode64(iv + work.mode.tag.getBytes() + work.output.getBytes());
  },
  async open(sealed) {
    const { cipher, util } = openLibrary();
    const bytes = util.decode64(sealed);
    const work = cipher.createDecipher("AES-GCM", await fetchKey());
    // Bytes 0 to 11 are the IV, 12 to 27 the tag, and the rest is the text.
    work.start({ iv: bytes.slice(0, IV), tag: util.createBuffer(bytes.slice(IV, IV + TAG)) });
    work.update(util.createBuffer(bytes.slice(IV + TAG)));
    if (!work.finish()) throw new Error("It was sealed with another key, or is damaged");
    return util.decodeUtf8(work.output.getBytes());
  },
};
