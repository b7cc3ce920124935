import type { Cents } from "@/records/common";
import { FEE_TYPE } from "@/records/lineTypes";
import type { LineItem } from "@/records/tickets";
import { decimalToDollars } from "@/values/money";
import { fetchCustomLineItem } from "./lines";
import { getTicketTotalWithoutTax } from "./totals";

export interface TypedFee {
  text: string;
  /** Of what the other lines cost before tax. */
  isPercent: boolean;
}

/** The line of a fee that an employee adds. */
export function fetchCustomFee(typed: TypedFee, lines: LineItem[]): LineItem {
  const { AMOUNT, ...fields } = price(typed, lines);
  return fetchCustomLineItem(AMOUNT, typed.isPercent ? "% Custom Fee" : "$ Custom Fee", FEE_TYPE, fields);
}

/** The fee with another amount. */
export const changeCustomFee = (fee: LineItem, typed: TypedFee, lines: LineItem[]): LineItem => ({
  ...fee,
  ...price(
    typed,
    lines.filter(({ ID }) => ID !== fee.ID),
  ),
});

function price({ text, isPercent }: TypedFee, lines: LineItem[]) {
  const fee: Cents = isPercent
    ? Math.ceil((getTicketTotalWithoutTax(lines) * Number.parseInt(text, 10)) / 100)
    : decimalToDollars(text);
  return {
    AMOUNT: fee,
    AMOUNT_FEES: fee,
    TOTAL: fee,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_TAX: 0,
    NOTES: isPercent ? `${text}%` : "",
  };
}
