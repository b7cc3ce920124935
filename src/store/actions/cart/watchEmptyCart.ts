import type { Patron } from "@/records/customers";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { onSignOfLife } from "@/store/signsOfLife";
import { isAtCheckout } from "../devices/display";
import { freeCart } from "./cartTicket";
import { fetchCartItems } from "./totals";

/** How long a cart may stay empty, with a guest or what was set for one, while nobody touches the register. */
const IDLE_MS = 30_000;

const watch = perStore(() => ({ end: () => {} }));

/** Whether the next sale would take over a discount, or no tax, that was set for nobody known. */
export const isCartMarked = ({ cart, checkout }: RootState): boolean =>
  !checkout.patron && (!cart.tax || cart.discounts.length > 0);

/**
 * What was set for a cart is forgotten when that stays empty, and so is a guest who has signed in on the customer's side and
 * leaves: the next one would be greeted by that name, and spend those points. Whom the cashier has attached stays: they may
 * be reading the menu, or on the phone.
 */
export const watchEmptyCart =
  (guest?: Patron): Thunk =>
  (dispatch, getState) => {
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
      const isLeft = guest ? getState().checkout.patron?.ID === guest.ID : isCartMarked(getState());
      if (!isLeft) return end();
      if (getState().cart.ticket || isAtCheckout() || dispatch(fetchCartItems()).length > 0) return wait();
      end();
      dispatch(freeCart());
    };
    watch(getState).end();
    watch(getState).end = end;
    wait();
  };
