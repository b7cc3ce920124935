import { type DeliveryOrder, isDeliveryOrder } from "@/records/delivery";
import type { Delivery, TicketRecord } from "@/records/tickets";
import { change } from "./changeList";

/** Changes fields of the deliveries of those tickets that match. */
export const changeDeliveries = (
  tickets: TicketRecord[],
  matches: (ticket: DeliveryOrder) => boolean,
  fields: Partial<Delivery>,
): TicketRecord[] =>
  change(
    tickets,
    (ticket) => isDeliveryOrder(ticket) && matches(ticket),
    (ticket) => ({ ...ticket, DELIVERY: { ...ticket.DELIVERY!, ...fields } }),
  );
