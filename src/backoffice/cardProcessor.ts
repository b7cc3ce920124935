// What the app asks of the card processor itself: the digits of a keyed card go there, and nowhere else. Its SDK for
// tablets makes no token of digits that were typed into fields of ours, so every platform asks the same way.
import type { RawCard } from "@/records/checkout";
import { getCardProcessorURL, getConfig } from "./config";
import { fetchText, isRefusal } from "./transport";

/** The processor's own words for why it won't take a card. */
export interface CardError {
  message: string;
  /** What it has found wrong: "number", "exp_month", "exp_year" or "cvc". */
  param?: string;
}

type Answer<Name extends string> =
  ({ [Key in Name]: { id: string } } & { error?: undefined }) | ({ [Key in Name]?: undefined } & { error: CardError });

/** A token stands for the card in one charge. Fails when the processor doesn't answer. */
export async function createCardToken({ number, expMonth, expYear, cvc }: RawCard): Promise<Answer<"token">> {
  const form = { "card[number]": number, "card[exp_month]": expMonth, "card[exp_year]": expYear, "card[cvc]": cvc };
  const { id, error } = await ask("tokens", form);
  return error ? { error } : { token: { id } };
}

/** A payment method can be charged later. Fails when the processor doesn't answer. */
export async function createCardPaymentMethod(card: RawCard): Promise<Answer<"paymentMethod">> {
  const made = await createCardToken(card);
  if (made.error) return { error: made.error };
  const { id, error } = await ask("payment_methods", { type: "card", "card[token]": made.token.id });
  return error ? { error } : { paymentMethod: { id } };
}

async function ask(path: string, form: Record<string, string | number>): Promise<{ id: string; error?: CardError }> {
  const text = await fetchText(getCardProcessorURL() + path, {
    method: "POST",
    headers: { Authorization: `Bearer ${getConfig().STRIPE_KEY}`, "Content-Type": "application/x-www-form-urlencoded" },
    body: Object.entries(form)
      .map((pair) => pair.map(encodeURIComponent).join("="))
      .join("&"),
  });
  const { id, error } = JSON.parse(text) ?? {};
  if (typeof error?.message === "string") return { id, error: { message: error.message, param: error.param } };
  if (typeof id !== "string") throw new TypeError("No reply of the card processor");
  return { id };
}

/**
 * Whether a charge of a token may have gone through although it has failed. That the token is used already means that
 * the request has arrived twice, and the first answer is lost.
 */
export const mayBeCharged = (failure: unknown): boolean =>
  !isRefusal(failure) || (failure as { error?: { code?: string } }).error?.code === "token_already_used";
