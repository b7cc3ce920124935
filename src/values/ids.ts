const BASE_62 = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
const ID_EPOCH = 1_400_000_000_000;

/**
 * A unique id of 27 letters and digits that sorts by the time it was made (a KSUID: four bytes of seconds, sixteen
 * random ones). The first two of the random bytes hold the milliseconds, so that ids of one second sort as well.
 */
export function randomSecureString(): string {
  const bytes = randomBytes(20);
  const time = Date.now() - ID_EPOCH;
  const view = new DataView(bytes.buffer);
  view.setUint32(0, Math.floor(time / 1000));
  view.setUint16(4, time % 1000);
  let text = "";
  for (let rest = bytes.reduce((sum, byte) => sum * 256n + BigInt(byte), 0n); rest > 0n; rest /= 62n) {
    text = BASE_62[Number(rest % 62n)] + text;
  }
  return text.padStart(27, "0");
}

// Without v and V.
const LETTERS_AND_DIGITS = "abcdefghijklmnopqrstuwxyzABCDEFGHIJKLMNOPQRSTUWXYZ0123456789";

export function randomString(length: number, alphabet = LETTERS_AND_DIGITS): string {
  let text = "";
  while (text.length < length) text += alphabet[Math.floor(Math.random() * alphabet.length)];
  return text;
}

const ID_COUNT = 1_000_000;
let lastId = Math.floor(Math.random() * ID_COUNT);

/**
 * An id for a line or a discount that the back office hasn't numbered yet: 1 to 1,000,000. The step shares no divisor
 * with the count, so that every number comes once before any comes again.
 */
export function randomId(): number {
  lastId = (lastId + 618_033) % ID_COUNT;
  return lastId + 1;
}

function randomBytes(count: number): Uint8Array {
  const bytes = new Uint8Array(count);
  if (globalThis.crypto?.getRandomValues) return globalThis.crypto.getRandomValues(bytes);
  return bytes.map(() => Math.floor(Math.random() * 256)); // the tablet's JavaScript engine has no secure source
}
