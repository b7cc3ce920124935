import type { Cents, Flag, Time } from "./common";

/** What a rule does with its quantity. Buttons always add. */
export const STOCK_RULE_TYPES = { RESET: 0, ADD: 1 } as const;

/** Why a count changed. */
export const STOCK_LOG_TYPES = { RULE: 0, BULK: 1, KITCHEN: 2, EXPIRY: 3, SALE: 4 } as const;
/** By their codes. */
export const STOCK_LOG_LABELS = ["Rule", "Bulk", "Kitchen Update", "Product Expiry", "Product Sold"];

/** An automatic stock rule: a record for each weekday, sharing one `ID`. */
export interface InventoryRule {
  ID: number;
  INVENTORY_ID: number;
  /** 0 is Monday. */
  DAY: number;
  /** The `TIME` of the request that has made it. */
  OFFSET: number;
  /** One of `STOCK_RULE_TYPES`. */
  TYPE: number;
  QUANTITY: number;
}

export interface InventoryButton {
  ID: number;
  INVENTORY_ID: number;
  TYPE: number;
  QUANTITY: number;
}

/** One change of a product's stock. */
export interface InventoryLogEntry {
  ID: number;
  INVENTORY_ID: number;
  NAME: string;
  CATEGORY_NAME: string;
  /** One of `STOCK_LOG_TYPES`. */
  TYPE: number;
  /** Signed. */
  QUANTITY: number;
  /** After the change. */
  STOCK: number;
  DATE_CREATED: Time;
  DATE_EXPIRED: Time | null;
}

/** Stock at the end of its life, waiting for somebody to confirm it. */
export interface InventoryExpiry {
  ID: number;
  NAME: string;
  DATE_EXPIRED: Time | null;
  QUANTITY: number;
}

export interface IngredientUnit {
  ID: number;
  NAME: string;
  /** The ingredient whose own unit it is, such as its case; null: any may use it. */
  INGREDIENT_ID?: number | null;
  DEFAULT_COST?: Cents;
  /** The units in which it can be given, too. Only the back office converts. */
  CONVERSIONS?: { TO_UNIT: number; UNIT: IngredientUnit }[];
}

/** How an ingredient is bought. */
export interface VendorItem {
  ID: number;
  NAME: string;
  IS_DEFAULT?: Flag;
  /** In the unit `UNIT_ID`. */
  CASE_SIZE?: number | null;
  PRICE_PER_CASE?: Cents | null;
  UNIT_ID?: number | null;
}

/** A row of a sub-recipe. */
interface IngredientChild {
  /** The ingredient that is used. */
  ID: number;
  NAME: string;
  /** For one unit produced. */
  QUANTITY: number;
  CURRENT_STOCK: number;
}

/** A supply item. */
export interface Ingredient {
  ID: number;
  NAME: string;
  /** In the item's own unit; 0 or less: out of stock. */
  CURRENT_STOCK: number;
  CALCULATION_TYPE: string;
  UNIT_ID: number;
  UNIT?: IngredientUnit;
  DISPLAY_STOCK?: number;
  DISPLAY_UNIT?: { NAME: string };
  /** Of a unit as it is shown: of a liter, where the stock reads "60 liter". */
  COST_PER_UNIT: Cents;
  SKU?: string | null;
  VENDOR_ITEMS?: VendorItem[];
  CHILDREN?: IngredientChild[];
  STOCK?: number;
  LAST_STOCKED?: Time;
}

/** One count of the ingredients. */
export interface IngredientCount {
  ID: number;
  NAME: string;
  STATUS: string;
  /** Null: a draft, which has changed no stock. Not every back office tells it. */
  EXECUTED_ON?: Time | null;
}

/** How much of one ingredient a unit of a product uses, and with which options. */
export interface ProductRecipe {
  /** The ingredient's. */
  ID: number;
  NAME: string;
  /** The quantity used, in the ingredient's unit. */
  RECIPE_COST: number;
  PRODUCT_ID: number | null;
  OPTION_ID: number | null;
  VARIANT_OPTION_ID: number | null;
}

export interface WasteType {
  ID: number;
  NAME: string;
}

export interface PurchaseOrder {
  ID: number;
  PO_NUMBER?: number | null;
  VENDOR_NAME: string;
  /** "SENT": it can be received. */
  STATUS: string;
  DELIVERY_DATE?: Time | null;
  ITEMS: PurchaseOrderItem[];
}

export interface PurchaseOrderItem {
  ID: number;
  NAME: string;
  SKU: string | null;
  QUANTITY: number;
  /** Of one item, as are the next two. */
  AMOUNT: Cents;
  AMOUNT_TAX: Cents;
  TOTAL: Cents;
  /** Whatever else it comes with goes back unchanged. */
  [key: string]: unknown;
}
