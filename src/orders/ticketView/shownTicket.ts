import type { TicketRecord } from "@/records/tickets";
import type { WithActions } from "@/store/setupReduxConnection";

/** What the view of a ticket gives to those of its parts that change it. */
export interface ShownTicket extends WithActions {
  ticket: TicketRecord;
  /** Shows the ticket as it has become. */
  onChange: (ticket: TicketRecord) => void;
  /** Reads it anew, without anybody waiting for that. */
  refresh: () => void;
}
