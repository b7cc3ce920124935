import type { Cents } from "@/records/common";
import type { Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { roundCents } from "@/values/money";

interface TaxLine {
  PRODUCT_TAX_ID: number | null;
  TAX_ID: number;
  AMOUNT: Cents;
}

/** Splits a price under the product's taxes. Every rate counts on the whole price; included ones come out of it. */
export function calculatePrice(product: Pick<Product, "TAX_RATES">, price: Cents) {
  const rates = product.TAX_RATES ?? [];
  const included = rates.filter((rate) => rate.IS_INCLUSIVE);
  const added = rates.filter((rate) => !rate.IS_INCLUSIVE);
  let amount = price;
  let tax = 0;
  const lines: TaxLine[] = [];
  for (const rate of [...included, ...added]) {
    const AMOUNT = rate.IS_INCLUSIVE
      ? price - roundCents(price / (1 + rate.RATE / 100))
      : roundCents((rate.RATE / 100) * price);
    if (rate.IS_INCLUSIVE) amount -= AMOUNT;
    tax += AMOUNT;
    lines.push({ PRODUCT_TAX_ID: rate.PRODUCT?.ID ?? null, TAX_ID: rate.ID, AMOUNT });
  }
  return { amount, tax, total: amount + tax, lines };
}

interface TaxBreakdownRow {
  TAX_ID: number | null;
  RATE?: number;
  NAME?: string;
  AMOUNT: Cents;
}

/** The taxes of a ticket's lines, each once, by `TAX_ID`. Only lines from the back office know their names. */
export function fetchLineItemTaxBreakdown(lines: Pick<LineItem, "TAX_RATES">[]): TaxBreakdownRow[] {
  const rows: TaxBreakdownRow[] = [];
  for (const { TAX_ID, AMOUNT, TAX_RATE } of lines.flatMap((line) => line.TAX_RATES ?? [])) {
    const row = rows.find((known) => known.TAX_ID === TAX_ID);
    if (row) row.AMOUNT += AMOUNT;
    else rows.push({ TAX_ID, RATE: TAX_RATE?.RATE, NAME: TAX_RATE?.NAME, AMOUNT });
  }
  return rows.sort((a, b) => Number(a.TAX_ID) - Number(b.TAX_ID));
}
