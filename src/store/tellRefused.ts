import type { TicketRecord } from "@/records/tickets";
import { tellCashier } from "./tellCashier";

/** The back office won't take what was changed on an open order that the cart has left. It stays on the order here. */
export function tellRefused(
  { NAME, TICKET_TYPE_TYPE }: TicketRecord,
  tell: (title: string, text: string) => void = tellCashier,
): void {
  const place = TICKET_TYPE_TYPE === "TABLE" ? 'in "Transactions"' : 'under "Saved tickets"';
  const text = `The back office has refused your changes. To save them again, choose the order ${place}.`;
  tell(`${NAME} Was Not Saved`, text);
}
