/** The first letter in upper case, the rest as it is. */
export const upperFirst = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** Each word's first letter in upper case, the rest as it is: "iced latte" is "Iced Latte". */
export const capitalize = (text: string): string => text.split(" ").map(upperFirst).join(" ");

/** One capital, the rest small: "POS" is "Pos". */
export const capitalizeFirst = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

/** Replaces every `pattern`, taken literally, as the replacement is. */
export const replaceAll = (text: string, pattern: string, replacement: string): string =>
  text.split(pattern).join(replacement);

/** What customers typed may hold characters that show as boxes, or turn the text around them. */
export const withoutControls = (text: string): string => text.replace(CONTROLS, "");
// biome-ignore lint/suspicious/noControlCharactersInRegex: it is about them
const CONTROLS = /[\0-\x09\x0b-\x1f\x7f-\x9f\u202a-\u202e\u2066-\u2069]/g;

/** For names on paper and on cards, where a break would begin another line of the order. */
export const onOneLine = (text: string | null | undefined): string =>
  String(text ?? "")
    .replace(BREAKS, " ")
    .replace(TURNS, "");
// biome-ignore lint/suspicious/noControlCharactersInRegex: it is about them
const BREAKS = /[\0-\x1f\x7f-\x9f\u2028\u2029]+/g;
const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;

/** Two letters for a badge: "For Here" is FH, "Delivery" DE, "J. Smith" JS. */
export function abbreviate(name: string): string {
  if (name.length < 2) return name.toUpperCase();
  const words = name.replace(/[^A-Za-z]\s/g, "");
  const blank = words.indexOf(" ");
  const letters = blank < 0 ? words.slice(0, 2) : words.charAt(0) + words.charAt(blank + 1);
  return letters.toUpperCase();
}

/** A card's holder is written DOE/JOHN on it: gives JOHN DOE. */
export function sanitizeCardName(name: string): string {
  if (name.startsWith("/")) return name.slice(1).trim();
  const [last = "", first = ""] = name.split("/");
  return `${first} ${last}`.trim();
}

/** Whether a search is a whole date, as in 02/28/2024. */
export const validateSearch = (text: string): boolean =>
  /^(0[1-9]|1[0-2])\/(0[1-9]|[12]\d|3[01])\/(19|20)\d\d$/.test(text);
