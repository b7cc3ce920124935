import { systemAlert } from "@/platform/alert";
import type { CheckoutTicket } from "@/records/checkout";
import type { Thunk } from "@/store/reducer";
import { updateCheckoutIsFiredTicket } from "@/store/slices/checkout";
import { updateTicket } from "@/store/slices/ticket";
import { asyncTimeout } from "@/values/wait";
import { deleteFiredTicket, forgetUnsaved } from "../journal/deleteTicket";
import { leaveCheckout } from "../journal/leaveCheckout";
import { dropTicket } from "../journal/settleSales";

/** So long the way back to the cart waits until the kitchen is told: the customer wants something else. */
const PATIENCE = 10_000;

/** Goes back from checkout to the cart. An order that the kitchen got meanwhile is taken back before. */
export const returnToCart = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { checkout, ticket } = getState();
  if (!checkout.isFiredTicket || !ticket.id) return dispatch(leaveCheckout(true));
  const deleted = dispatch(deleteFiredTicket()).catch(() => false);
  const isTakenBack = await Promise.race([deleted, asyncTimeout(PATIENCE).then(() => false)]);
  if (getState().ticket.id !== ticket.id) return; // left meanwhile, from the customer's side
  dispatch(leaveCheckout(isTakenBack));
  dispatch(forgetUnsaved(ticket.uniqueID));
  if (!isTakenBack) tellStillInKitchen(ticket);
};

/**
 * The kitchen may have got the cart when it was named. Before the cart is given up or becomes another ticket, that order
 * is deleted; one that is still being made at the back office is when its reply comes. Never rejects.
 */
export const takeBackFiredCart = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { checkout, ticket } = getState();
  if (!checkout.isFiredTicket) return;
  const deleted = dispatch(deleteFiredTicket()).catch(() => false);
  dispatch(forgetUnsaved(ticket.uniqueID));
  dispatch(forgetFiredTicket());
  if (!ticket.id && ticket.uniqueID) dispatch(dropTicket(ticket.uniqueID));
  if (!(await deleted)) tellStillInKitchen(ticket);
};

/** The sale in checkout is no longer the order that the kitchen got by its name. */
export const forgetFiredTicket = (): Thunk => (dispatch) => {
  dispatch(updateCheckoutIsFiredTicket(false));
  dispatch(updateTicket({ id: null, uniqueID: null }));
};

/** The sale is over, but the kitchen may go on cooking. The next one may have begun by then. */
export const tellStillInKitchen = ({ name }: CheckoutTicket) =>
  systemAlert(
    "Order Still in the Kitchen",
    `The order${name ? ` of ${name}` : ""} could not be taken back. Please tell the kitchen not to make it.`,
  );
