/*
 * Turns whatever a refusal carries as its error into a title and a text, and shows them as a
 * system alert. A plain string is told as it is. Otherwise the first match counts: a listed
 * decline code, then two particular codes, then any other code, and finally a general message.
 */
import { systemAlert } from "@/platform/alert";

type Message = [title: string, text: string];

/** The card processor's own error, as a refusal carries it in its `error`. */
interface CardError {
  code?: string | null;
  decline_code?: string | null;
  raw?: { message?: string } | null;
}

/** Tells the cashier why a card was not charged. It takes the `error` of the refusal, whatever that holds. */
export const alertStripeCardError = (error: unknown): void => systemAlert(...explain(error));

const NEW_CARD = "Please try a new card.";
/**
 * By decline code. The code itself is added to the text when it is told.
 */
const declines: Record<string, Message> = {
  generic_decline: ["Card Declined", NEW_CARD],
  expired_card: ["Card Expired", NEW_CARD],
  insufficient_funds: ["Insufficient Funds", NEW_CARD],
  do_not_honor: [
    "Bank Denied",
    "Please try a new card or contact your card provider, your bank has declined this transaction.",
  ],
  incorrect_cvc: ["Incorrect CVC", "Please remove card and re-add with proper cvc code."],
};

function explain(error: unknown): Message {
  if (typeof error === "string") return ["Payment Error", `Please restart the checkout process. Error Code: ${error}`];
  // Nothing checks the shape. Null and undefined become an empty object, which ends at the general
  // message.
  const { code, decline_code, raw } = (error ?? {}) as CardError;
  const message = raw?.message ?? "";
  // A missing or unlisted decline code finds nothing here and leaves the choice to the code.
  const decline = declines[decline_code ?? ""];
  if (decline) return [decline[0], `${decline[1]} Error Code: ${decline_code}`];
  if (code === "parameter_invalid_empty") {
    return ["Card Declined", `Please try a new card or contact customer support with this message: ${code} ${message}`];
  }
  if (code === "invalid_expiry_month") {
    return ["Invalid Expiration", `Please check you expiration date entered for this card. Error Code: ${code}`];
  }
  // Here an unlisted decline code is still told: declined with lost ends in "Error Code: declined
  // lost".
  if (code) return ["Card Declined", `${message} Error Code: ${code} ${decline_code ?? ""}`];
  return [
    "Checkout Error",
    "An error occurred when checking out, please restart the checkout process. Error Code: source_failure",
  ];
}
