import { LOG_SEVERITY, logConsole, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { SaleDetails } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { updateTicketAccountID, updateTicketName, updateTicketPhone, updateTicketType } from "@/store/slices/ticket";
import { updateTicketPayload } from "@/store/slices/tickets";
import { succeeds } from "@/values/succeeds";
import { followTax } from "../cart/cartTax";
import { fetchCartTicket } from "../cart/totals";
import { untilAnswered } from "../tickets/writeLines";
import { fetchUnsaid, keepUnsaid, noteSaid } from "./unsaid";

// Who a sale is for and how it is handed out is said at any moment: before its ticket is made, while that is on its way,
// without a connection. What the ticket hasn't got is kept (`unsaid.ts`), and reaches it before the payment does.

const say =
  (details: SaleDetails, send: (id: number | string) => Promise<unknown>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { ticket, cart, register } = getState();
    dispatch(keepUnsaid(details));
    const id = ticket.id ?? dispatch(fetchCartTicket())?.ID ?? cart.ticket;
    if (!id) return;
    // Its event may come only after "Charge", which reads the ticket here.
    const shown = { ...details, ...(details.NAME === null && { NAME: "Register Order" }) };
    dispatch(followTax(updateTicketPayload(id, shown as Partial<TicketRecord>)));
    await send(id);
    dispatch(noteSaid(register.sale, details));
  };

/** Changes who the ticket is for, also at the back office. */
export const patchTicket =
  (fields: Omit<SaleDetails, "TICKET_TYPE_ID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { ticket } = getState();
    // At once: when the back office answers, another sale may be open.
    if (fields.ACCOUNT_ID !== undefined) dispatch(updateTicketAccountID(fields.ACCOUNT_ID));
    if (fields.PHONE !== undefined) dispatch(updateTicketPhone(fields.PHONE));
    if (fields.NAME !== undefined) dispatch(updateTicketName(fields.NAME));
    await dispatch(say(fields, (id) => request(`tickets/${id}`, "PATCH", fields))).catch((failure) => {
      logConsole("Couldn't update ticket", failure);
      logException("POS_UPDATE_TICKET_FAILURE", failure, LOG_SEVERITY.error, { TICKET: ticket, PARAMS: fields });
    });
  };

export const patchTicketType =
  (type: number): Thunk =>
  (dispatch, getState) => {
    const { ticket } = getState();
    dispatch(updateTicketType(type));
    const send = (id: number | string) => request(`tickets/type/${id}`, "PATCH", { TYPE: type });
    dispatch(say({ TICKET_TYPE_ID: type }, send)).catch((failure) =>
      logException("POS_UPDATE_TICKET_TYPE_FAILURE", failure, LOG_SEVERITY.error, { TICKET: ticket }),
    );
  };

/** Brings the sale's ticket up to date: once it has been made, and before it is paid. */
export const sayRest =
  (found: TicketRecord): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { sale } = getState().register;
    dispatch(noteSaid(sale, found));
    const unsaid = dispatch(fetchUnsaid());
    if (await sayUnsaid(found.ID, unsaid)) dispatch(noteSaid(sale, unsaid));
  };

/** The cart leaves an open ticket: what that hasn't got gets there as soon as the back office answers. */
export const sayRestLater = (): Thunk => (dispatch) => {
  const left = dispatch(fetchCartTicket());
  const unsaid = dispatch(fetchUnsaid());
  if (left && Object.keys(unsaid).length > 0) untilAnswered(() => request(`tickets/${left.ID}`, "PATCH", unsaid));
};

/** What the ticket doesn't take holds up no payment. Says whether it did. */
export async function sayUnsaid(id: number, unsaid: SaleDetails = {}): Promise<boolean> {
  if (Object.keys(unsaid).length === 0) return true;
  return succeeds(request(`tickets/${id}`, "PATCH", unsaid), (failure) =>
    logException("POS_UPDATE_TICKET_FAILURE", failure, LOG_SEVERITY.error, { ID: id, PARAMS: unsaid }),
  );
}
