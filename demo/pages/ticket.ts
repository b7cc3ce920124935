/*
 * Turns a ticket into a short receipt for a phone: a row for each item, then tax and total, then
 * one line that says where the payment stands.
 */
import type { TicketRecord } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { html } from "./layout";

/** What a guest sees who holds a phone to the code on a receipt. */
export function ticketPage(ticket: TicketRecord | undefined) {
  if (!ticket) return html`<p class="empty">We don't know this ticket.</p>`;
  const { AMOUNT_TAX, TOTAL, AMOUNT_PAYED, DATE_VOIDED } = ticket.PAYMENT_INTENT;
  const row = (label: string, cents: number) =>
    html`<tr><td>${label}</td><td style="text-align:right">${toDollars(cents, true)}</td></tr>`;
  // In cents, like the amounts it comes from: a TOTAL of 1250 with 1000 payed leaves 250 to pay.
  // Zero or less reads as paid, and a voided ticket says so whatever is due.
  const due = TOTAL - AMOUNT_PAYED;
  return html`<section class="phone"><h2>#${ticket.TICKET_NUMBER} ${ticket.NAME}</h2>
<table>${ticket.ITEMS.map(({ QUANTITY, NAME, AMOUNT }) => row(`${QUANTITY} × ${NAME}`, AMOUNT))}
${row("Tax", AMOUNT_TAX)}${row("Total", TOTAL)}</table>
<p><b>${DATE_VOIDED ? "Voided" : due > 0 ? `${toDollars(due, true)} to pay` : "Paid. Thank you!"}</b></p></section>`;
}
