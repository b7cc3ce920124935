import { formatNumberCommas, toDollars } from "./money";

/** Gives typed text the form that its field wants. */
export type Mask = (text: string) => string;

const slots: Record<string, RegExp> = { "9": /\d/, A: /[a-z]/i, S: /[a-z\d]/i, "*": /./s };

/** 9 takes a digit, A a letter, S either and * anything; whatever else the pattern holds comes as the text arrives. */
export const maskPattern =
  (pattern: string): Mask =>
  (text) => {
    let masked = "";
    let between = "";
    let rest = [...text];
    for (const character of pattern) {
      const slot = slots[character];
      if (!slot) {
        between += character;
        continue;
      }
      const index = rest.findIndex((typed) => slot.test(typed));
      if (index < 0) break;
      masked += between + rest[index];
      between = "";
      rest = rest.slice(index + 1);
    }
    return masked;
  };

const phonePattern = maskPattern("(999) 999-9999");

/**
 * Ten digits, as in (212) 555-0123. A country's 1 in front, as browsers fill it in, is left out. A longer number stays whole,
 * to be refused: its first ten digits are a stranger's.
 */
export const maskPhone: Mask = (text) => {
  const digits = text.replace(/\D/g, "");
  const own = digits.length === 11 ? digits.replace(/^1/, "") : digits;
  return own.length > 10 ? own : phonePattern(own);
};

/** Fills up from the right: 1, 2 and 5 are $1.25. A text with two decimals stays what it is. */
export const maskDollars: Mask = (text) => {
  if (text === "$0.0") return ""; // the last digit of nothing was deleted: the field can be emptied
  const digits = text.replace(/\D/g, "").slice(0, 15);
  return digits && `$${formatNumberCommas(toDollars(digits))}`;
};

/** Whole units. A point that was typed stays, or the digit behind it would make ten of one: 1.5 is "1.", and not 15. */
export const maskCount =
  (digits: number): Mask =>
  (text) =>
    new RegExp(`\\d{1,${digits}}\\.?`).exec(text)?.[0] ?? "";

export const maskQuantity = maskCount(4);
export const maskZipCode = maskPattern("99999-9999");
export const maskCard = maskPattern("9999 9999 9999 9999");
export const maskAmexCard = maskPattern("9999 999999 99999");
