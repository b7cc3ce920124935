import type { Cents } from "@/records/common";
import type { LineItem, LineItemSelection, LineItemTaxRate } from "@/records/tickets";

/** A line without a quantity is one unit. */
export const quantityOf = (line: Pick<LineItem, "QUANTITY">): number => line.QUANTITY || 1;

/** What a selection costs without its discounts, and with the tax that its price contains. */
export const fullAmountOf = ({ AMOUNT, AMOUNT_DISCOUNT, TAX_RATES }: LineItemSelection): Cents =>
  (TAX_RATES ?? []).reduce((sum, rate) => sum + (rate.AMOUNT_ADJUSTED ?? 0), AMOUNT + (AMOUNT_DISCOUNT ?? 0));

/** Sums up the lines from their selections, whose amounts are for one unit. */
export function propagateCart(lines: LineItem[]): void {
  propagateDiscounts(lines);
  propagateTaxes(lines);
}

/** The amounts before tax. */
export function propagateDiscounts(lines: LineItem[]): void {
  for (const line of lines) {
    line.AMOUNT = sum(line, "AMOUNT");
    line.AMOUNT_DISCOUNT = sum(line, "AMOUNT_DISCOUNT");
    line.AMOUNT_TAX = 0;
    line.TOTAL = 0;
  }
}

/** The taxes, and the totals with them. */
function propagateTaxes(lines: LineItem[]): void {
  for (const line of lines) {
    line.TAX_RATES = sumTaxRates(line);
    line.AMOUNT_TAX = sum(line, "AMOUNT_TAX");
    line.TOTAL = sum(line, "TOTAL");
  }
}

function sum(line: LineItem, field: "AMOUNT" | "AMOUNT_DISCOUNT" | "AMOUNT_TAX" | "TOTAL"): Cents {
  return line.SELECTIONS.reduce((total, selection) => total + (selection[field] ?? 0), 0) * quantityOf(line);
}

/** Each tax once, for one unit of the line. */
function sumTaxRates(line: LineItem): LineItemTaxRate[] {
  const sums: Required<Pick<LineItemTaxRate, "TAX_ID" | "AMOUNT_ADJUSTED" | "AMOUNT_TAX" | "AMOUNT">>[] = [];
  for (const selection of line.SELECTIONS) {
    for (const { TAX_ID, AMOUNT_ADJUSTED, AMOUNT_TAX, AMOUNT } of selection.TAX_RATES ?? []) {
      const rate = sums.find((known) => known.TAX_ID === TAX_ID);
      if (rate) {
        rate.AMOUNT_ADJUSTED += AMOUNT_ADJUSTED ?? 0;
        rate.AMOUNT += AMOUNT;
      } else sums.push({ TAX_ID, AMOUNT_ADJUSTED: AMOUNT_ADJUSTED ?? 0, AMOUNT_TAX, AMOUNT });
    }
  }
  return sums.sort((a, b) => Number(a.TAX_ID) - Number(b.TAX_ID));
}
