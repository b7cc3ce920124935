import type { Patron } from "@/records/customers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { getPeerServer } from "@/running";
import type { Thunk } from "@/store/reducer";
import { clearCheckout, setCheckoutItems, setCheckoutPatron, setCheckoutTicket } from "@/store/slices/checkout";
import { resetTicket, updateTicket } from "@/store/slices/ticket";
import { ignore } from "@/values/ignore";
import { fetchShownTotals } from "../cart/totals";

// Changes of checkout that the companion display on the local network has to know at once.

export const updateCheckoutItems =
  (items: LineItem[]): Thunk =>
  (dispatch) => {
    dispatch(setCheckoutItems(items));
    if (!getPeerServer()) return;
    setTimeout(() => write("checkout", { items, total: dispatch(fetchShownTotals()) }), 250);
  };

export const insertCheckoutItem =
  (line: LineItem): Thunk =>
  (dispatch, getState) =>
    dispatch(updateCheckoutItems([...getState().checkout.items, line]));

export const updateCheckoutPatron =
  (patron: Patron | null): Thunk =>
  (dispatch) => {
    dispatch(setCheckoutPatron(patron));
    write("patron", patron);
  };

export const updateCheckoutTicket =
  (ticket: TicketRecord | null): Thunk =>
  (dispatch) => {
    dispatch(setCheckoutTicket(ticket));
    write("ticket", ticket);
  };

const write = (key: string, value: unknown) => void getPeerServer()?.write(key, value)?.catch(ignore);

/**
 * Lets go of the sale, also of the customer and of a ticket that the kitchen got before payment: the next sale must not
 * take them over. Name and phone stay: whoever opens a saved ticket has set them already.
 */
export const resetCheckout = (): Thunk => (dispatch, getState) => {
  const { name, phone } = getState().ticket;
  dispatch(resetTicket());
  dispatch(updateTicket({ name, phone }));
  dispatch(clearCheckout());
};
