/*
 * Checks `toCellText` with amounts, fractions, dates, missing values and plain words.
 */
import { type TableCellAccent, toCellText } from "./tableText";

/**
 * Months count from 0, so 2 is March.
 */
const noon = new Date(2024, 2, 5, 12, 30).getTime();

// Dollars are applied before percent, whatever the order of the accents; "$1.50" is then no longer
// numeric.
test.each<[unknown, TableCellAccent[], string]>([
  [150, ["dollars"], "$1.50"],
  [-150, ["dollars"], "-$1.50"],
  [undefined, ["dollars"], "$0.00"],
  ["Cash", ["dollars"], "Cash"],
  [150, ["negative", "dollars"], "($1.50)"],
  [150, ["percent", "dollars"], "$1.50"],
  [0.1234, ["percent"], "12.3%"],
  [null, ["percent"], "0.0%"],
  [noon, ["datetime"], "12:30 PM 03/05/24"],
  [null, ["date"], ""],
  [undefined, ["time"], ""],
  ["never", ["date"], "never"],
])("%j with %j shows %j", (value, accents, text) => {
  expect(toCellText(value, accents)).toBe(text);
});
