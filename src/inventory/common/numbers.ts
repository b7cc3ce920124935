// Reading what was typed. Each gives null for a text that it refuses.
import { string } from "yup";
import { isBarcode, TOO_MUCH } from "@/ui/fields/isBarcode";
import { readNumber } from "@/values/readNumber";

/** With a sign, if it has one. */
function readSigned(text: string): number | null {
  const number = readNumber(text.trim().replace(/^[+-](?=\S)/, ""));
  return number && text.trim().startsWith("-") ? -number : number;
}

/** Whole units, 0 or more. */
export const readCount = (text: string): number | null => (/^\s*\d+\s*$/.test(text) ? readNumber(text) : null);

export const NO_NUMBER = "Enter a number";
export const NO_COUNT = "Enter a whole number";

/** Says of a text that was refused what is wrong with it, where there is little room. */
export const explain = (text = "", otherwise = NO_NUMBER): string =>
  isBarcode(text.trim()) ? "Was it a barcode?" : otherwise;

/** For a form's field that has to hold a number. */
export const numberField = (whenEmpty: string) =>
  string()
    .trim()
    .required(whenEmpty)
    .test("barcode", TOO_MUCH, (text) => !isBarcode(text ?? ""))
    .test("number", NO_NUMBER, (text) => !text || readSigned(text) !== null);

export const positiveField = (whenEmpty: string) =>
  numberField(whenEmpty).test("positive", "Enter an amount above 0", (text) => (readSigned(text ?? "") ?? 1) > 0);
