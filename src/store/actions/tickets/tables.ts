import { logConsole } from "@/backoffice/log";
import type { Check, DiningTable } from "@/records/tables";
import type { TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";

/** A check with its tickets, as far as they are open. */
export interface CheckWithTickets extends Omit<Check, "TICKETS"> {
  TICKET?: TicketRecord;
  TICKETS: (TicketRecord | { ID: number })[];
}

export const fetchChecks = (): Thunk<CheckWithTickets[]> => (_, getState) => {
  const { table, tickets } = getState();
  const findTicket = (id: number) => tickets.data.find(hasId(id));
  return table.checks.map((check) => {
    const TICKET = findTicket(check.TICKET_ID);
    if (!TICKET) logConsole(`The ticket of check ${check.ID} is not open`);
    const TICKETS = (check.TICKETS ?? []).map((ticket) => findTicket(ticket.ID) ?? ticket);
    return { ...check, ...(TICKET && { TICKET }), TICKETS };
  });
};

export const fetchCheck =
  (id: number): Thunk<CheckWithTickets | null> =>
  (dispatch) =>
    dispatch(fetchChecks()).find(hasId(id)) ?? null;

/** The check that is open at the table. */
export const fetchTableCheck =
  ({ ID }: Pick<DiningTable, "ID">): Thunk<CheckWithTickets | null> =>
  (dispatch) =>
    dispatch(fetchChecks()).find(
      (check) => check.TABLE_ID === ID && check.DATE_CLOSED === null && check.DATE_VOIDED === null,
    ) ?? null;
