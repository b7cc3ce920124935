import type { Flag, Time } from "./common";

/** An order of the older model: an online order, a tab or a daily tab. */
export interface LegacyOrder {
  ID: number;
  NAME: string | null;
  TICKET_NUMBER: number;
  /** 0 mobile app, 1 this register's checkout, 3 web. */
  PLATFORM: number;
  /** 0 for here, 1 to go, 2 delivery, 3 pickup, 5 the order type `ORDER_TYPE_ID`. */
  TYPE: number;
  ORDER_TYPE_ID?: number | null;
  IN_STORE?: Flag;
  ITEMS: LegacyOrderItem[];
  DATE_SENT: Time | null;
  DATE_STARTED: Time | null;
  DATE_COMPLETED: Time | null;
  VOIDED?: Flag;
  [key: string]: unknown;
}

export interface LegacyOrderItem {
  ID?: number;
  DAILY_ITEM_ID?: number;
  /** Null: not a product, so not for the kitchen. */
  PRODUCT_ID: number | null;
  QUANTITY: number;
  CUSTOMIZATIONS?: unknown[];
  DATE_STARTED: Time | null;
  DATE_COMPLETED: Time | null;
  /** Came after the tab was first sent. */
  NEW_ITEM?: boolean;
  [key: string]: unknown;
}
