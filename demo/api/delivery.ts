// Deliveries on their way.
import { Refusal, type Routes } from "../call";
import { ticketOf } from "../office/tickets";

/** In their order, with the events that tell of them. */
const steps = [
  { status: "STARTED", field: "DATE_STARTED", event: "ORDER_DELIVERY_STARTED" },
  { status: "ARRIVED", field: "DATE_ARRIVED", event: "ORDER_ARRIVED" },
  { status: "DELIVERED", field: "DATE_DELIVERED", event: "ORDER_DELIVERED" },
] as const;

export const deliveryRoutes: Routes = {
  /** A step that has been taken before keeps its time. */
  "POST delivery/:id": (call) => {
    const ticket = ticketOf(call);
    const { DELIVERY } = ticket;
    const at = steps.findIndex(({ status }) => status === call.body.STATUS);
    const [before, step] = [steps[at - 1], steps[at]];
    if (!DELIVERY || ticket.DATE_VOIDED) throw new Refusal("DELIVERY_INVALID", "The ticket is no delivery");
    if (!step || (before && !DELIVERY[before.field])) throw new Refusal("STATUS_INVALID", "That isn't its next step");
    if (DELIVERY[step.field]) return;
    call.office.tickets.put({ ...ticket, DELIVERY: { ...DELIVERY, [step.field]: Date.now() } });
    call.tell(step.event, ticket.ID);
  },
};
