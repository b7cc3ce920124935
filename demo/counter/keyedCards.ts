// The card processor's side of cards that are typed in: digits become a token, and a token is charged once. It keeps
// neither number nor security code.
import { randomUUID } from "node:crypto";
import type { Cents } from "@/records/common";
import { Refusal } from "../call";
import type { Office } from "../office/office";
import { createIntent, type Intent } from "./cardReader";

/** What the bank says to a number. Any other number that adds up is a good card. */
export const testCards = {
  good: { label: "Pays", number: "4242424242424242" },
  amex: { label: "Pays (Amex)", number: "378282246310005" },
  declined: { label: "Is declined", number: "4000000000000002" },
  poor: { label: "Has insufficient funds", number: "4000000000009995" },
  tight: { label: "Is declined only with a tip", number: "4000000000000341" },
};

/** A token ("tok_"), or the payment method ("pm_") that was made of one. */
export interface KeyedCard {
  ID: string;
  brand: string;
  last4: string;
  kind: keyof typeof testCards;
  isUsed?: boolean;
}

const LEAST: Cents = 50;
const BRANDS: Record<string, string> = { 3: "amex", 4: "visa", 5: "mastercard", 6: "discover" };

const newID = (prefix: string) => `${prefix}_${randomUUID().replaceAll("-", "").slice(0, 24)}`;

/** A refusal in the processor's words, as the back office passes it on. */
function cardError(code: string, message: string, more: { decline_code?: string; param?: string } = {}) {
  const raw = { code, message, decline_code: null, ...more };
  return new Refusal("PAYMENT_INVALID", message, { error: { ...raw, raw } });
}

export function createToken(office: Office, form: Record<string, unknown>): KeyedCard {
  const [number = "", month, year, cvc = ""] = ["number", "exp_month", "exp_year", "cvc"].map((name) =>
    String(form[`card[${name}]`] ?? ""),
  );
  const wrong = (param: string, code: string, message: string) => cardError(code, message, { param });
  if (!/^\d{13,19}$/.test(number) || !addsUp(number)) {
    throw wrong("number", "incorrect_number", "Your card number is incorrect.");
  }
  if (!(Number(month) >= 1 && Number(month) <= 12)) {
    throw wrong("exp_month", "invalid_expiry_month", "Your card's expiration month is invalid.");
  }
  if (!(new Date(2000 + Number(year), Number(month)).getTime() > Date.now())) {
    throw wrong("exp_year", "invalid_expiry_year", "Your card's expiration year is invalid.");
  }
  if (!/^\d{3,4}$/.test(cvc)) throw wrong("cvc", "invalid_cvc", "Your card's security code is invalid.");
  const [kind = "good"] = Object.entries(testCards).find(([, card]) => card.number === number) ?? [];
  const card = { brand: BRANDS[number[0]!] ?? "unknown", last4: number.slice(-4), kind: kind as KeyedCard["kind"] };
  return office.keyedCards.put({ ID: newID("tok"), ...card });
}

/** Every second digit from the right counts twice, by the sum of its digits. */
const addsUp = (number: string) =>
  [...number].reverse().reduce((sum, digit, at) => sum + Number(at % 2 ? "0246813579"[Number(digit)] : digit), 0) %
    10 ===
  0;

/** Uses the token up. */
export function createPaymentMethod(office: Office, token: unknown): KeyedCard {
  const card = office.keyedCards.get(String(token));
  if (!card?.ID.startsWith("tok_")) throw cardError("resource_missing", "No such token.");
  if (card.isUsed) throw cardError("token_already_used", "You cannot use a token more than once.");
  office.keyedCards.put({ ...card, isUsed: true });
  return office.keyedCards.put({ ...card, ID: newID("pm") });
}

/** The same for a card that is to be charged later: its bank is asked now whether it is any good. */
export function holdCard(office: Office, token: unknown): KeyedCard {
  const card = createPaymentMethod(office, token);
  if (card.kind !== "declined") return card;
  throw cardError("card_declined", "Your card was declined.", { decline_code: "generic_decline" });
}

/** A payment with this payment method. The bank hasn't been asked yet: the amount can still be raised by a tip. */
export function createKeyedIntent(office: Office, method: KeyedCard, amount: Cents): Intent {
  if (amount < LEAST) throw cardError("amount_too_small", "Amount must be at least $0.50 usd");
  return createIntent(office, amount, false, { status: "requires_confirmation", payment_method: method.ID });
}

/** Asks the bank. Return what this gives: the refusal of a declined card leaves token and payment spent. */
export function confirmIntent(office: Office, intent: Intent): Intent | Refusal {
  const card = office.keyedCards.get(intent.payment_method ?? "");
  if (!card || intent.status !== "requires_confirmation") {
    throw cardError("payment_intent_unexpected_state", `This payment can't be confirmed: it is ${intent.status}.`);
  }
  const { kind, brand, last4 } = card;
  const id = newID("ch");
  if (kind === "declined" || kind === "poor" || (kind === "tight" && intent.isRaised)) {
    const [decline_code, message] =
      kind === "declined"
        ? ["generic_decline", "Your card was declined."]
        : ["insufficient_funds", "Your card has insufficient funds."];
    const last_payment_error = { charge: id, code: "card_declined", decline_code, message };
    office.intents.put({ ...intent, status: "requires_payment_method", last_payment_error });
    return cardError("card_declined", message, { decline_code });
  }
  const charge = { id, payment_method_details: { card: { brand, last4, funding: "credit" } } };
  return office.intents.put({
    ...intent,
    status: "requires_capture",
    latest_charge: charge,
    charges: { data: [charge] },
  });
}
