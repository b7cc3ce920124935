import { MINUTE } from "@/records/common";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { onSignOfLife } from "@/store/signsOfLife";
import { isAtCheckout } from "../devices/display";
import { freeCart } from "./cartTicket";
import { hasOwnTicket } from "./kitchenOrder";
import { fetchCartItems } from "./totals";

/** How long a cart may stay empty, with a customer or what was set for one, while nobody touches the register. */
const IDLE_MS = 2 * MINUTE;

const watch = perStore(() => ({ end: () => {} }));

/** Whether the next sale would take over something that no line of the cart shows. */
export const isCartMarked = ({ cart, checkout, ticket }: RootState): boolean =>
  Boolean(checkout.patron || ticket.name || ticket.phone || ticket.email || !cart.tax || cart.discounts.length > 0);

/**
 * Who leaves without an order is forgotten: the next customer would be greeted by that name, spend those points, and pay no
 * tax where it was switched off. Until then they may be reading the menu, or on the phone.
 */
export const watchEmptyCart = (): Thunk => (dispatch, getState) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(look, IDLE_MS);
  };
  const stop = onSignOfLife(wait);
  const end = () => {
    clearTimeout(timer);
    stop();
  };
  const look = () => {
    if (!isCartMarked(getState())) return end();
    const isSaved = getState().cart.ticket !== null && !dispatch(hasOwnTicket());
    if (isSaved || isAtCheckout() || dispatch(fetchCartItems()).length > 0) return wait();
    end();
    dispatch(freeCart());
  };
  watch(getState).end();
  watch(getState).end = end;
  wait();
};
