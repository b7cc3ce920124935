import type { TicketRecord } from "@/records/tickets";
import { tellCashier } from "./tellCashier";

/** Where the register has an open order. */
export const placeOf = ({ TICKET_TYPE_TYPE }: TicketRecord): string =>
  TICKET_TYPE_TYPE === "TABLE" ? 'in "Transactions"' : 'under "Saved tickets"';

/** The back office won't take what was changed on an open order that the cart has left. It stays on the order here. */
export function tellRefused(ticket: TicketRecord, tell: (title: string, text: string) => void = tellCashier): void {
  const text = `The back office has refused your changes. To save them again, choose the order ${placeOf(ticket)}.`;
  tell(`${ticket.NAME} Was Not Saved`, text);
}
