import { request } from "@/backoffice/request";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import type { Check } from "@/records/tables";
import { reconcile } from "@/store/reconcile";
import type { Thunk } from "@/store/reducer";
import { putCheck, updateChecks, updateTableID } from "@/store/slices/table";
import { whileBound } from "@/store/whileBound";
import { freeCart } from "../cart/cartTicket";
import { fetchUnpaidTicket } from "./savedTickets";

/** Reads the checks again. What events bring meanwhile is newer. */
export const loadChecks = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState().table.checks;
  const loaded = await whileBound(getState, request<Check[] | null>("check"));
  dispatch(updateChecks(reconcile(before, getState().table.checks, loaded ?? [])));
};

/** Opens a check for a saved ticket at a table. A cart that edits the ticket is free then: save it first. */
export const seatTicket =
  (uniqueID: string, TABLE_ID: number, EMPLOYEE_ID: number, doubt: Doubt): Thunk<Promise<Check>> =>
  async (dispatch, getState) => {
    const TICKET_ID = dispatch(fetchUnpaidTicket(uniqueID)).ID;
    const findCheck = () =>
      getState().table.checks.find((check) => check.TICKET_ID === TICKET_ID && !check.DATE_CLOSED);
    await sendOnce(doubt, () => ({
      async send() {
        const body = { EMPLOYEE_ID, TICKET_ID, TABLE_ID };
        dispatch(putCheck(await whileBound(getState, request<Check>("check", "POST", body))));
      },
      trace: () => dispatch(loadChecks()).then(() => findCheck()?.TABLE_ID === TABLE_ID),
    }));
    const check = findCheck()!;
    dispatch(updateTableID(check.ID));
    if (getState().cart.ticket === uniqueID) dispatch(freeCart());
    return check;
  };
