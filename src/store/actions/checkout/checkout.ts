import type { PaymentSource } from "@/records/checkout";
import type { Patron } from "@/records/customers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { getPeerServer } from "@/running";
import type { Thunk } from "@/store/reducer";
import {
  changeSource,
  clearCheckout,
  setCheckoutItems,
  setCheckoutPatron,
  setCheckoutTicket,
} from "@/store/slices/checkout";
import { countSale } from "@/store/slices/register";
import { resetTicket, updateTicket } from "@/store/slices/ticket";
import { tellCompanion } from "@/store/tellCompanion";
import { fetchShownTotals } from "../cart/totals";

// Changes of checkout that the companion display on the local network has to know at once.

export const updateCheckoutItems =
  (items: LineItem[]): Thunk =>
  (dispatch) => {
    dispatch(setCheckoutItems(items));
    if (!getPeerServer()) return;
    setTimeout(() => tellCompanion("checkout", { items, total: dispatch(fetchShownTotals()) }), 250);
  };

export const insertCheckoutItem =
  (line: LineItem): Thunk =>
  (dispatch, getState) =>
    dispatch(updateCheckoutItems([...getState().checkout.items, line]));

/** Adds a line that the tender being taken pays for. */
export const chargeLine =
  (line: LineItem, fields: Partial<PaymentSource> = {}): Thunk =>
  (dispatch, getState) => {
    dispatch(insertCheckoutItem(line));
    dispatch(changeSource({ AMOUNT: (getState().checkout.source.AMOUNT ?? 0) + line.TOTAL, ...fields }));
  };

/** Only a lookup brings all of a patron's lists: those that a newer copy of the same patron lacks stay. */
export const updateCheckoutPatron =
  (newer: Patron | null): Thunk =>
  (dispatch, getState) => {
    const held = getState().checkout.patron;
    const lacking = newer?.ID && newer.ID === held?.ID ? PATRON_LISTS.filter((list) => held[list] && !newer[list]) : [];
    const patron = newer && { ...newer, ...Object.fromEntries(lacking.map((list) => [list, held?.[list]])) };
    dispatch(setCheckoutPatron(patron));
    tellCompanion("patron", patron);
  };

const PATRON_LISTS = ["GIFT_CARDS", "SUBSCRIPTIONS", "COMPANY_LISTS"] as const;

/**
 * The register turns to another sale: nothing of this one's customer may reach it, not even by a late answer. Not while a
 * payment is on its way: its answer would find nobody, and the cashier stand there with the cash.
 */
export const forgetCustomer = (): Thunk => (dispatch, getState) => {
  if (getState().checkout.step === "PROCESSING") return;
  dispatch(countSale());
  dispatch(updateTicket({ name: null, phone: null, email: null, accountID: null }));
  if (getState().checkout.patron) dispatch(updateCheckoutPatron(null));
};

export const updateCheckoutTicket =
  (ticket: TicketRecord | null): Thunk =>
  (dispatch) => {
    dispatch(setCheckoutTicket(ticket));
    tellCompanion("ticket", ticket);
  };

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
