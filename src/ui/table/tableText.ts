import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";

/** How a column or a row wants its cells: what a value is, and how it looks. */
export const TABLE_CELL_ACCENTS = {
  BOLD: "bold",
  SECONDARY: "secondary",
  /** In parentheses. */
  NEGATIVE: "negative",
  /** From whole cents. */
  DOLLARS: "dollars",
  DATE: "date",
  DATE_TIME: "datetime",
  /** From a fraction. */
  PERCENTAGE: "percent",
  TIME: "time",
} as const;

export type TableCellAccent = (typeof TABLE_CELL_ACCENTS)[keyof typeof TABLE_CELL_ACCENTS];

const DATE_PATTERNS: Partial<Record<TableCellAccent, string>> = {
  date: "MM/DD/YY",
  datetime: "h:mm A MM/DD/YY",
  time: "h:mm A",
};

/** What a cell shows for a value. A text where a number is expected passes as it is. */
export function toCellText(value: unknown, accents: readonly TableCellAccent[]): string {
  let text = String(value ?? "");
  if (accents.includes("dollars") && isNumeric(text)) text = toDollars(text, true);
  if (accents.includes("percent") && isNumeric(text)) text = `${(Number(text) * 100).toFixed(1)}%`;
  for (const accent of accents) {
    const pattern = DATE_PATTERNS[accent];
    if (pattern && text) text = toDateText(text, pattern);
  }
  return accents.includes("negative") ? `(${text})` : text;
}

/** Nothing counts as 0. */
const isNumeric = (text: string) => !Number.isNaN(Number(text));

function toDateText(text: string, pattern: string) {
  const date = dayjs(isNumeric(text) ? Number(text) : text);
  return date.isValid() ? date.format(pattern) : text;
}
