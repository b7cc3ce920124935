const REMOVED = "[removed]";

// Tokens, PINs, card numbers, security codes and keys, by the names that replies, slices and forms give them.
const SECRET_NAME =
  /^(.*token|authorization|authentication|.*pin|(card_?)?number|card|pan(_id)?|last_eight|cvc|cvv|security_?code|.*secret(_id)?|.*_key)$/i;
// A PIN as part of an address.
const PIN_IN_ADDRESS = /(\/pin\/)[^/?#\s"]+/gi;

/**
 * A copy of what is about to leave the device, without credentials and card data: texts and numbers with a secret's
 * name, and every text that holds one of the given secrets. What lies deeper than `depth` levels is left out.
 */
export function scrub<Value>(value: Value, secrets: readonly string[], depth = 8): Value {
  return clean(value, secrets, depth) as Value;
}

function clean(value: unknown, secrets: readonly string[], depth: number): unknown {
  if (typeof value === "string") return cleanText(value, secrets);
  if (value === null || typeof value !== "object") return value;
  if (depth === 0) return Array.isArray(value) ? "[list]" : "[record]";
  if (Array.isArray(value)) return value.map((item) => clean(item, secrets, depth - 1));
  if (value instanceof Error) return clean({ name: value.name, message: value.message }, secrets, depth);
  const numberField = findGiftCardNumber(value);
  const copy: Record<string, unknown> = {};
  for (const [name, field] of Object.entries(value)) {
    const isSecret =
      (SECRET_NAME.test(name) || name === numberField) && (typeof field === "string" || typeof field === "number");
    copy[name] = isSecret ? REMOVED : clean(field, secrets, depth - 1);
  }
  return copy;
}

/** A gift card's number is money. It also stands in the line that sells the card, and in a payment with it. */
function findGiftCardNumber({ MODIFIER_NAME, TYPE }: { MODIFIER_NAME?: unknown; TYPE?: unknown }): string | null {
  if (MODIFIER_NAME === "PAN") return "OPTION_NAME";
  return TYPE === "GIFT_CARD" || TYPE === "E_GIFT_CARD" ? "CONTENT" : null;
}

function cleanText(text: string, secrets: readonly string[]): string {
  let cleaned = text.replace(PIN_IN_ADDRESS, `$1${REMOVED}`);
  for (const secret of secrets) if (cleaned.includes(secret)) cleaned = cleaned.replaceAll(secret, REMOVED);
  return cleaned;
}
