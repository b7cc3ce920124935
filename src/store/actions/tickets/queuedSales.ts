import type { OfflineTicket } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import { change } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateOfflineTickets } from "@/store/slices/offline";
import { randomSecureString } from "@/values/ids";

/**
 * The `UNIQUE_ID` of a new ticket. It stays the same through every attempt to make or pay the ticket: whatever reply got
 * lost, the back office knows it again.
 */
export const newTicketID = (): string => `tick_${randomSecureString()}`;

/** Whether a ticket has been paid here without a connection, and waits in the queue. Nobody may pay or change it again. */
export const isQueued = (queue: OfflineTicket[], ticket: Pick<TicketRecord, "ID" | "UNIQUE_ID">): boolean =>
  queue.some(({ ID, UNIQUE_ID }) => ID === ticket.ID || UNIQUE_ID === ticket.UNIQUE_ID);

/** The back office has made a ticket whose sale was queued meanwhile: that will be paid, not a second one. */
export const giveToQueuedSale =
  ({ ID, UNIQUE_ID }: TicketRecord): Thunk<boolean> =>
  (dispatch, getState) => {
    const { tickets } = getState().offline;
    const isIt = (sale: OfflineTicket) => sale.UNIQUE_ID === UNIQUE_ID;
    if (!tickets.some(isIt)) return false;
    dispatch(updateOfflineTickets(change(tickets, isIt, { ID })));
    return true;
  };
