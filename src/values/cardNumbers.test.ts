/*
 * Holds the card checks to tables of inputs and exact messages, null meaning no objection.
 */
import { findCardNumber, validateExpiration, validateLuhnCard } from "./cardNumbers";

test.each([
  ["4242 4242 4242 4242", null],
  ["3782 822463 10005", null],
  ["4242 4242 4242 4241", "Incorrect card number."],
  ["4242 4242 4242", "Card must be numeric."],
])("the number %s: %s", (number, error) => expect(validateLuhnCard(number)).toBe(error));

test.each([
  ["06/26", null],
  ["05/26", "Card expired."],
  ["12/25", "Expiration year invalid."],
  ["13/30", "Expiration month invalid."],
  ["00/30", "Expiration month invalid."],
  ["06", "Expiration must be MM/YY format."],
])("in June 2026, the expiry %s: %s", (expiry, error) => {
  // A Date counts months from 0, so 5 is June; on its last day 06/26 still passes.
  expect(validateExpiration(expiry, new Date(2026, 5, 30))).toBe(error);
});

// From 2019 the digits run to 4, 8, 14 and 19, never 16; from 3782 they reach Amex's 15.
test.each([
  [["ALDER BANK", "4242 4242 4242 4242", "12/30"], "4242424242424242"],
  [["SINCE 2019", "3782", "822463", "10005"], "378282246310005"],
  [["4242 4242 4242 4241"], null],
])("a camera that reads %j has found %s", (texts, number) => expect(findCardNumber(texts)).toBe(number));
