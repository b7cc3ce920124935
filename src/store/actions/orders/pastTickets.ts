// A ticket as a list or a sheet shows it. No event reaches such a copy: it may be older than the back office's.

import { generateTicket } from "@/backoffice/generateTicket";
import { logBreadcrumb } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import { updateCartItem } from "@/pricing/cart";
import { asNew } from "@/records/lineNames";
import type { LineItem, TicketRecord } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { updateCartRedeemRules } from "@/store/slices/cart";
import { fetchTicket, updateTicket } from "@/store/slices/tickets";
import { withSortedLines } from "@/store/sortLines";
import { asSaved } from "@/store/unsavedLines";
import { askForTicket, whileBound } from "@/store/whileBound";
import { openTicket } from "../cart/cartTicket";
import { fetchOrderTypeLeft } from "../cart/kitchenOrder";
import { resetCheckout } from "../checkout/checkout";
import { sayRestLater } from "../checkout/ticketDetails";
import { updatePayloadSlice } from "../lists/updatePayloadSlice";
import { saveRest } from "../tickets/putLines";

/** Puts a changed ticket into the list of transactions, and gives it back. */
export const keepPastTicket =
  (ticket: TicketRecord): Thunk<TicketRecord> =>
  (dispatch) => {
    dispatch(updatePayloadSlice("transaction", ticket));
    return ticket;
  };

export const editTicket =
  (ticket: TicketRecord, fields: object): Thunk<Promise<TicketRecord>> =>
  async (dispatch) => {
    const saved = await request<TicketRecord>(`tickets/${ticket.UNIQUE_ID}`, "PATCH", fields);
    return dispatch(keepPastTicket({ ...ticket, ...saved }));
  };

/** As the back office has it now. While that doesn't answer, an open ticket is as this device last heard of it. */
export const fetchCurrentTicket =
  ({ UNIQUE_ID }: TicketRecord): Thunk<Promise<TicketRecord>> =>
  (dispatch, getState) =>
    askForTicket(getState, UNIQUE_ID).catch((failure) => {
      const held = isRefusal(failure) ? null : dispatch(fetchTicket(UNIQUE_ID));
      return held ? asSaved(held) : Promise.reject(failure);
    });

/** Opens a paid ticket again, so that more can be sold on it. */
export const reopenTicket =
  (ticket: TicketRecord): Thunk<Promise<TicketRecord>> =>
  async (_, getState) => {
    logBreadcrumb("TICKET_REOPENED", ticket);
    await request(`tickets/${ticket.UNIQUE_ID}/open`, "POST", {});
    return askForTicket(getState, ticket.UNIQUE_ID);
  };

/** What belonged to that one sale: its tip, the system's fees, money given back. */
const notOrderedAgain = ["FEE", "TIP", "TICKET_REFUND"];

/** Makes an open ticket of these lines of a past one. After a failure it can be called again with the same id. */
export const reorderTicket =
  (UNIQUE_ID: string, past: TicketRecord, lines: LineItem[]): Thunk<Promise<TicketRecord>> =>
  (dispatch, getState) => {
    const { shop } = getState();
    const { PHONE, DELIVERY } = past;
    const items = lines.filter(({ TYPE }) => !notOrderedAgain.includes(TYPE)).map(asUnpaid);
    const made = generateTicket({
      UNIQUE_ID,
      NAME: past.NAME || "Register Order",
      PHONE,
      TICKET_TYPE_ID: dispatch(fetchOrderTypeLeft(past.TICKET_TYPE_ID)),
      DEVICE_ID: shop.device?.ID,
      EMPLOYEE_ID: shop.employee?.ID ?? null,
      ITEMS: updateCartItem({ items, discounts: [], settings: shop.settings }).items,
      ...(DELIVERY && {
        DELIVERY: { PAY_AT_DOOR: DELIVERY.PAY_AT_DOOR, ADDRESS: { ...DELIVERY.ADDRESS, ID: undefined } },
      }),
    });
    return whileBound(getState, made);
  };

const asUnpaid = (line: LineItem): LineItem => ({
  ...asNew(line),
  SELECTIONS: line.SELECTIONS ?? [],
  DISCOUNTS: [],
  AMOUNT_REFUNDED: 0,
  DATE_REFUNDED: null,
  DATE_PAYED: null,
});

/**
 * Lets the cart edit a ticket in the place of the sale that it had, and without that one's customer. An open ticket that
 * it leaves gets what was changed. The new one joins the open ones first: a cart that is linked to one that isn't held
 * would save its former lines over it. False: it may not be opened, which the user has been told.
 */
export const resumeTicket =
  (ticket: TicketRecord): Thunk<boolean> =>
  (dispatch, getState) => {
    const { cart } = getState();
    dispatch(sayRestLater());
    dispatch(updateTicket(withSortedLines(ticket)));
    dispatch(openTicket(ticket));
    if (getState().cart.ticket !== ticket.UNIQUE_ID) return false;
    if (cart.ticket !== ticket.UNIQUE_ID) dispatch(saveRest(cart.ticket));
    dispatch(resetCheckout());
    dispatch(updateCartRedeemRules([]));
    return true;
  };
