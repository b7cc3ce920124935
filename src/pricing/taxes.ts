import type { LineItem, LineItemSelection } from "@/records/tickets";
import { roundCents } from "@/values/money";

/** Whether a tax is contained in the line's price. Such a line is priced before its discounts, the others after. */
export const hasInclusiveTaxRate = (line: LineItem): boolean =>
  line.SELECTIONS.some((selection) => selection.TAX_RATES?.some((rate) => rate.AMOUNT_ADJUSTED != null));

export function calculateTaxes(lines: LineItem[]): void {
  for (const line of lines) line.SELECTIONS.forEach(calculateSelectionTax);
}

/** Taxes a selection, every rate on the same price. An included tax is taken out of `AMOUNT`. */
function calculateSelectionTax(selection: LineItemSelection): void {
  const base = selection.AMOUNT;
  selection.AMOUNT_TAX = 0;
  for (const rate of selection.TAX_RATES ?? []) {
    if (rate.AMOUNT_ADJUSTED == null) {
      rate.AMOUNT = roundCents((rate.AMOUNT_TAX / 100) * base);
      selection.TOTAL += rate.AMOUNT;
    } else {
      rate.AMOUNT = base - roundCents(base / (rate.AMOUNT_TAX / 100 + 1));
      rate.AMOUNT_ADJUSTED = rate.AMOUNT;
      selection.AMOUNT -= rate.AMOUNT;
    }
    selection.AMOUNT_TAX += rate.AMOUNT;
  }
}

/** After the discounts: what they reduced in lines with included taxes is taxed anew on what is left. */
export function recalculateInclusiveTaxes(lines: LineItem[]): void {
  for (const line of lines) {
    for (const selection of line.SELECTIONS) {
      if (selection.AMOUNT_DISCOUNT) recalculateInclusiveSelectionTax(selection);
    }
  }
}

/** `AMOUNT_ADJUSTED` stays what was taken out of the full price: the next pricing puts it back. */
function recalculateInclusiveSelectionTax(selection: LineItemSelection): void {
  selection.AMOUNT_TAX = 0;
  for (const rate of selection.TAX_RATES ?? []) {
    rate.AMOUNT = roundCents((rate.AMOUNT_TAX / 100) * selection.AMOUNT);
    selection.AMOUNT_TAX += rate.AMOUNT;
  }
  selection.TOTAL = selection.AMOUNT + selection.AMOUNT_TAX;
}
