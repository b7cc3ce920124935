// Small records with round figures for the tests of this folder.
import type { Customization, CustomizationOption, Product } from "@/records/menu";

/** A product that costs 5.00 by itself. */
export const product = (CUSTOMIZATIONS: Customization[] = [], more: Partial<Product> = {}): Product => ({
  ID: 9,
  NAME: "Latte",
  CATEGORY_ID: 1,
  SEQ: 1,
  PRICE: 500,
  POS_ENABLED: 1,
  TAX_RATES: [],
  CUSTOMIZATIONS,
  ...more,
});

/** A modifier group; its options have the IDs `ID` * 10 + 0, 1, 2 … */
export const group = (
  ID: number,
  TYPE: number,
  options: (number | Partial<CustomizationOption>)[],
  more: Partial<Customization> = {},
): Customization => ({
  ID,
  NAME: `Group ${ID}`,
  TYPE,
  SEQ: ID,
  PRODUCT_ID: null,
  REQUIRED: 0,
  MIN_SELECTIONS: 0,
  MAX_SELECTIONS: 0,
  OPTIONS: options.map((option, index) => ({
    ID: ID * 10 + index,
    NAME: `Option ${ID * 10 + index}`,
    PRICE: 0,
    ...(typeof option === "number" ? { PRICE: option } : option),
  })),
  ...more,
});
