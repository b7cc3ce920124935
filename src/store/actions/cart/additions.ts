// Another register has charged the ticket that this one's cart edits. What was added here, and not saved, is still to pay.
import { updateCartItem } from "@/pricing/cart";
import type { LineItem, TicketRecord } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { findAdditions } from "@/store/unsavedLines";
import { ignore } from "@/values/ignore";
import { changeCart } from "./cart";
import { fetchCartTicket } from "./totals";

/** Ask for them before the ticket held here becomes the paid one. */
export const fetchAdditions =
  (paid: TicketRecord): Thunk<LineItem[]> =>
  (dispatch, getState) =>
    getState().cart.ticket === paid.UNIQUE_ID ? findAdditions(dispatch(fetchCartTicket()), paid) : [];

/** Puts them into the cart, which has been emptied. */
export const keepAdditions =
  (added: LineItem[]): Thunk =>
  (dispatch) => {
    if (added.length === 0) return;
    dispatch(changeCart((cart) => updateCartItem({ ...cart, cartItem: added }))).catch(ignore);
  };

/** For the cashier, before the next sentence. */
export const describeAdditions = (added: LineItem[]): string =>
  added.length > 0 ? "What you had added and not saved stays in the cart, as a new sale. " : "";
