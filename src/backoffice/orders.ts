// What the view of a ticket asks of the back office without the store having a share in it.
import type { TicketRecord } from "@/records/tickets";
import { request } from "./request";

export const sendReceiptTo = ({ UNIQUE_ID }: { UNIQUE_ID: string }, to: { PHONE: string } | { EMAIL: string }) =>
  request(`tickets/${UNIQUE_ID}/receipt`, "POST", to);

/** For the printers with templates, which the back office knows how to reach. */
export const orderReprint = ({ ID }: TicketRecord, type: "RECEIPT" | "MAKE") =>
  request(`receipts/order/${ID}`, "POST", { type, isReprint: true, isForced: true });

export const markDeliveryStatus = ({ ID }: TicketRecord, STATUS: "STARTED" | "ARRIVED" | "DELIVERED") =>
  request(`delivery/${ID}`, "POST", { STATUS });

export const fetchEvents = ({ UNIQUE_ID }: TicketRecord) => request(`tickets/${UNIQUE_ID}/events`);
