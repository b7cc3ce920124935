import type { Flag, Time } from "./common";
import type { Product } from "./menu";

export const LEGACY_PLATFORMS = { MOBILE: 0, REGISTER: 1, KIOSK: 2, WEB: 3 };

/** An order of the older model: an online order, a tab or a daily tab. */
export interface LegacyOrder {
  ID: number;
  NAME: string | null;
  TICKET_NUMBER: number;
  /** One of `LEGACY_PLATFORMS`. */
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
  /** Set: it is a payment on that tab, and one of its `TALLIES`. */
  TAB_ID?: number | null;
  TALLIES?: LegacyOrder[];
  DELIVERY?: { DELIVERY_GROUP_ID?: number | null } | null;
  [key: string]: unknown;
}

export interface LegacyOrderItem {
  ID?: number;
  /** By which events name the line of a daily tab. */
  ITEM_ID?: number;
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

/** The lines whose product is among these, by `ID`, and in one of the categories, if any are named; or all of a product. */
export const getItems = (
  { ITEMS }: LegacyOrder,
  products: Record<string, Product>,
  categories: unknown[],
  allProducts = false,
): LegacyOrderItem[] =>
  (ITEMS ?? []).filter(({ PRODUCT_ID }) => {
    if (PRODUCT_ID === null || allProducts) return PRODUCT_ID !== null;
    const product = products[PRODUCT_ID];
    return product && (categories.length === 0 || categories.some((id) => Number(id) === product.CATEGORY_ID));
  });
