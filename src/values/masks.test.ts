/*
 * Types into the masks key by key and feeds each result back in, as a field does. A mask therefore
 * has to cope with the brackets, blanks and signs that it put there itself.
 */
import { type Mask, maskAmexCard, maskDollars, maskPattern, maskPhone, maskQuantity, maskZipCode } from "./masks";
import { decimalToDollars } from "./money";

/** The text after each key, as the field shows it; "<" takes the last character away. */
const type = (mask: Mask, keys: string) =>
  [...keys].reduce((text, key) => mask(key === "<" ? text.slice(0, -1) : text + key), "");

// Taking back "12": "$0.12" loses its 2, and "$0.1" is masked as "$0.01"; that loses its 1, and
// "$0.0" becomes empty. A bracket never blocks the way: "(212) 5" shrinks to "(212", then to
// "(21".
test.each<[string, Mask, string, string]>([
  ["a phone number", maskPhone, "2125550123", "(212) 555-0123"],
  ["an eleventh digit", maskPhone, "21255501239", "21255501239"],
  ["an eleventh digit taken back", maskPhone, "21255501239<", "(212) 555-0123"],
  ["a number from abroad", maskPhone, "+447700900123", "447700900123"],
  ["letters among the digits", maskPhone, "2a1-2", "(212"],
  ["taken back over a bracket and a blank", maskPhone, "2125<<", "(21"],
  ["a country's 1 in front", maskPhone, "12125550123", "(212) 555-0123"],
  ["cents from the right", maskDollars, "125", "$1.25"],
  ["thousands", maskDollars, "123450", "$1,234.50"],
  ["an amount taken back", maskDollars, "125<", "$0.12"],
  ["an amount taken back to nothing", maskDollars, "12<<", ""],
  ["a fraction of a unit", maskQuantity, "1.5", "1."],
  ["an expiry", maskPattern("99/99"), "0429", "04/29"],
  ["a card", maskAmexCard, "378282246310005", "3782 822463 10005"],
  ["a short zip code", maskZipCode, "10001", "10001"],
  ["a long zip code", maskZipCode, "100011234", "10001-1234"],
])("%s", (_name, mask, keys, shown) => {
  expect(type(mask, keys)).toBe(shown);
});

test("an amount filled in reads back unchanged", () => {
  // The point goes with all else that is no digit; two decimals leave 1250, the same cents.
  expect(maskDollars("12.50")).toBe("$12.50");
  expect(decimalToDollars(maskDollars("1234.50"))).toBe(123450);
  expect(maskDollars("")).toBe("");
});
