import type { LineItem, TicketRecord } from "@/records/tickets";

/** In the order of `SEQ`; lines without one come last. */
export const sortLines = (lines: LineItem[]): LineItem[] =>
  [...lines].sort((a, b) => (a.SEQ ?? Number.MAX_SAFE_INTEGER) - (b.SEQ ?? Number.MAX_SAFE_INTEGER));

export const withSortedLines = (ticket: TicketRecord): TicketRecord =>
  ticket.ITEMS ? { ...ticket, ITEMS: sortLines(ticket.ITEMS) } : ticket;
