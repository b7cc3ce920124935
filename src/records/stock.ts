import type { Cents, Time } from "./common";

/** An automatic stock rule: a record for each weekday, sharing one `ID`. */
export interface InventoryRule {
  ID: number;
  INVENTORY_ID: number;
  /** 0 is Monday. */
  DAY: number;
  /** Milliseconds since midnight plus the time zone's offset. */
  OFFSET: number;
  /** 0 sets the stock to `QUANTITY`, 1 adds it. */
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
  /** 0 rule, 1 bulk, 2 kitchen, 3 expiry, 4 sale. */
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
  CONVERSIONS?: unknown[];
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
  COST_PER_UNIT: Cents;
  VENDOR_ITEMS?: { ID: number; CASE_SIZE: number; PRICE_PER_CASE: Cents; UNIT_ID: number }[];
  STOCK?: number;
  LAST_STOCKED?: Time;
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
