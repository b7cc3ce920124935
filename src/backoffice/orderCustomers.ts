// What the form of a saved order asks about its customer.
import type { Address, BillingAccount, Patron } from "@/records/customers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { request } from "./request";

export type Contact = { PHONE: string } | { EMAIL: string };

export interface OrderCustomer {
  account: { ID: number; FULL_NAME: string } | null;
  patron: Patron | null;
  addresses: Address[];
  /** The house accounts that the customer is a member of. */
  billings: Pick<BillingAccount, "UNIQUE_ID" | "NOTES">[];
}

export type FavoriteItem = Pick<LineItem, "OBJECT_ID" | "NAME" | "SELECTIONS">;

export interface PatronAddons {
  items: FavoriteItem[];
  /** Past orders. */
  tickets: TicketRecord[];
}

export const findOrderCustomer = (contact: Contact) =>
  request<Partial<OrderCustomer> | null>("tickets/account", "GET", contact);
export const fetchPatronAddons = ({ ID }: Patron) => request<PatronAddons>(`patrons/${ID}/addons`);

/** For the customer of a new order. */
export const saveOrderPatron = (FULL_NAME: string, PHONE?: string, EMAIL?: string) =>
  request("terminal/patron", "POST", { FULL_NAME, PHONE, EMAIL });
/** For the customer of an order that was changed. */
export const saveOrderAccount = (FULL_NAME: string, PHONE: string) =>
  request("terminal/account", "POST", { FULL_NAME, PHONE });
