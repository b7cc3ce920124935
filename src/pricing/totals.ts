import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";

type Lines = Pick<LineItem, "AMOUNT" | "AMOUNT_TAX" | "TOTAL">[];
type Ticket = { ITEMS: Lines };

const sum = (lines: Lines, field: "AMOUNT" | "AMOUNT_TAX" | "TOTAL"): Cents =>
  lines.reduce((total, line) => total + line[field], 0);
const linesOf = (source: Lines | Ticket) => (Array.isArray(source) ? source : source.ITEMS);

// Every line counts, paid ones too: callers choose the lines.

export const getItemTotalSum = (lines: Lines): Cents => sum(lines, "TOTAL");
export const getTicketTotal = (ticket: Ticket): Cents => getItemTotalSum(ticket.ITEMS);
export const getTicketTotalWithoutTax = (source: Lines | Ticket): Cents => sum(linesOf(source), "AMOUNT");
export const getTicketTax = (source: Lines | Ticket): Cents => sum(linesOf(source), "AMOUNT_TAX");
