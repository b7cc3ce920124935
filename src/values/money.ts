/**
 * Whole cents as dollars: 123456 is "1234.56", and with the sign "$1234.56". Also takes digits as text, as some
 * settings and typed amounts hold them.
 */
export function toDollars(cents: number | string | null | undefined, withSign = false): string {
  const amount = Math.round(Number(cents)) || 0;
  const digits = String(Math.abs(amount)).padStart(3, "0");
  return `${amount < 0 ? "-" : ""}${withSign ? "$" : ""}${digits.slice(0, -2)}.${digits.slice(-2)}`;
}

/** Whole cents from typed dollars: "$1,234.56" is 123456, nothing is 0. A text without a number is NaN: refuse it. */
export function decimalToDollars(text: string | null | undefined): number {
  if (!text) return 0;
  return roundCents(Number.parseFloat(text.replace(/[$,]/g, "")) * 100);
}

/** No amount that somebody types or sends is as large: it is a slip of the finger, or a barcode. */
export const isTooMuch = (cents: number): boolean => cents >= 100_000_00;

const AMOUNT = /^\$?(\d*|\d{1,3}(,\d{3})+)(\.\d*)?$/;

/**
 * Whole cents from a field that takes any text; nothing is 0. Null for what is no amount, or too much: who types "25,50"
 * doesn't mean 2550 dollars.
 */
export function readAmount(text: string): number | null {
  const cents = decimalToDollars(text.trim());
  return AMOUNT.test(text.trim()) && Number.isFinite(cents) && !isTooMuch(cents) ? cents : null;
}

/** To whole cents, halves upwards. */
export const roundCents = (amount: number): number => Math.round(amount) + 0; // "+ 0" makes a zero of minus zero

/** 1234567.891 is "1,234,567.891". */
export function formatNumberCommas(value: number | string | null | undefined): string {
  if (value == null) return "";
  const [whole = "", ...rest] = String(value).split(".");
  return [whole.replace(/\B(?=(\d{3})+(?!\d))/g, ","), ...rest].join(".");
}
