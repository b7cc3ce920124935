/*
 * Checks how stored phone numbers are shown, and which numbers and e-mail addresses pass.
 */
import { getCleanPhone, getFormattedPhone, isValidEmail, isValidPhone } from "./phone";

test.each([
  ["12125550123", "1 212-555-0123"],
  ["2125550123", "(212) 555-0123"],
  ["1 212-555", "1 212-555"],
  ["", ""],
  [null, "no phone provided"],
])("%j is shown as %j", (stored, shown) => {
  expect(getFormattedPhone(stored)).toBe(shown);
});

test("only a number that can be dialled is valid, and any text can be asked about", () => {
  // The right length isn't enough: 15555555555 has "1" and ten digits, yet is refused.
  expect(["12125550123", "(212) 555-0123", "1", "15555555555", "Ada", null].map(isValidPhone)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
  expect(getCleanPhone("+1 (212) 555-0123")).toBe("12125550123");
});

test("an e-mail address may be missing, but not be half of one", () => {
  // The text isn't trimmed first, so a blank at the end fails.
  expect(["", "a@b.c", "a@b", "a b@c.d", "a@b.c "].map(isValidEmail)).toEqual([true, true, false, false, false]);
});
