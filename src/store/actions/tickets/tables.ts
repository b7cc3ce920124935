import { listOf } from "@/backoffice/fillGaps";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import type { Check, DiningTable } from "@/records/tables";
import type { TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import { reconcile } from "@/store/reconcile";
import type { Thunk } from "@/store/reducer";
import { putCheck, updateChecks, updateTableID } from "@/store/slices/table";
import { storeReply, whileBound } from "@/store/whileBound";
import { freeCart } from "../cart/cartTicket";
import { saveRest } from "./putLines";
import { fetchUnpaidTicket } from "./savedTickets";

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

/** Reads the checks again. What events bring meanwhile is newer. */
export const loadChecks = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState().table.checks;
  const loaded = await whileBound(getState, listOf(request<Check[]>("check")));
  dispatch(updateChecks(reconcile(before, getState().table.checks, loaded)));
};

/** Opens a check for a saved ticket at a table. A cart that edits the ticket is free then. */
export const seatTicket =
  (uniqueID: string, TABLE_ID: number, EMPLOYEE_ID: number, doubt: Doubt): Thunk<Promise<Check>> =>
  async (dispatch, getState) => {
    const TICKET_ID = dispatch(fetchUnpaidTicket(uniqueID)).ID;
    const findCheck = () =>
      getState().table.checks.find((check) => check.TICKET_ID === TICKET_ID && !check.DATE_CLOSED);
    await sendOnce(doubt, () => ({
      send: () => dispatch(storeReply(request<Check>("check", "POST", { EMPLOYEE_ID, TICKET_ID, TABLE_ID }), putCheck)),
      trace: () => dispatch(loadChecks()).then(() => findCheck()?.TABLE_ID === TABLE_ID),
    }));
    const check = findCheck()!;
    dispatch(updateTableID(check.ID));
    if (getState().cart.ticket === uniqueID) dispatch(freeCart());
    dispatch(saveRest(uniqueID));
    return check;
  };
