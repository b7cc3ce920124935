import type { LineItem, TicketRecord } from "@/records/tickets";
import type { Office } from "./office";
import { settingsOf } from "./settings";

/** Whether the location wants this line counted as done the moment it is sent. */
export function completesItself(office: Office, ticket: TicketRecord, line: LineItem): boolean {
  const settings = settingsOf(office, ticket.LOCATION_ID ?? 0);
  if (line.TYPE === "CUSTOM_PRODUCT" && settings.AUTO_COMPLETE_CUSTOM_PRODUCTS === "1") return true;
  return settings[`AUTO_COMPLETE_${kindOf(ticket)}_ORDERS`] === "1";
}

/** A register's order that reaches the kitchen neither paid nor from checkout is a saved one. */
function kindOf({ PLATFORM, FROM_CHECKOUT, PAYMENT_INTENT }: TicketRecord): string {
  if (PLATFORM !== "POS") return PLATFORM;
  return FROM_CHECKOUT || PAYMENT_INTENT.AMOUNT_PAYED || PAYMENT_INTENT.DATE_PAYED ? "REGISTER" : "TAB";
}
