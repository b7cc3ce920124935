// What the form of a saved order asks about its customer.
import type { OrderCustomer, Patron, PatronAddons } from "@/records/customers";
import { request } from "./request";

export type Contact = { PHONE: string } | { EMAIL: string };

export const findOrderCustomer = (contact: Contact) =>
  request<Partial<OrderCustomer> | null>("tickets/account", "GET", contact);
export const fetchPatronAddons = ({ ID }: Patron) => request<PatronAddons>(`patrons/${ID}/addons`);

/** For the customer of a new order. */
export const saveOrderPatron = (FULL_NAME: string, PHONE?: string, EMAIL?: string) =>
  request("terminal/patron", "POST", { FULL_NAME, PHONE, EMAIL });
/** For the customer of an order that was changed. */
export const saveOrderAccount = (FULL_NAME: string, PHONE: string) =>
  request("terminal/account", "POST", { FULL_NAME, PHONE });
