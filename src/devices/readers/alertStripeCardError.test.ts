/*
 * Checks which title and text an error of each shape leads to.
 */
import { systemAlert } from "@/platform/alert";
import { alertStripeCardError } from "./alertStripeCardError";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

// The text has to contain the last entry, not equal it. A listed decline code wins over the code;
// an unlisted one without a code gets the general message.
test.each([
  [{ code: "invalid_expiry_month", decline_code: "expired_card" }, "Card Expired", "Error Code: expired_card"],
  [
    { code: "declined", decline_code: "lost", raw: { message: "No." } },
    "Card Declined",
    "No. Error Code: declined lost",
  ],
  [{ decline_code: "lost" }, "Checkout Error", "source_failure"],
  ["NO_CARD", "Payment Error", "Error Code: NO_CARD"],
  [undefined, "Checkout Error", "source_failure"],
])("%j is told as %s", (error, title, text) => {
  alertStripeCardError(error);
  expect(systemAlert).toHaveBeenLastCalledWith(title, expect.stringContaining(text));
});
