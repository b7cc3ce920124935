import { request } from "@/backoffice/request";
import { printNetworkReceiptOnly } from "@/devices/printing/print";
import type { TicketRecord } from "@/records/tickets";

/** Prints a customer's receipt. Says whether there is paper. */
export async function printReceipt(ticket: TicketRecord): Promise<boolean> {
  // The back office has it printed where a template printer does that.
  const ordered = request(`receipts/order/${ticket.ID}`, "POST", { type: "RECEIPT" }).then(
    () => true,
    () => false,
  );
  const printed = await Promise.all(await printNetworkReceiptOnly(ticket.ID, ticket));
  return printed.length > 0 ? printed.includes(true) : ordered;
}
