import type { Cents } from "../common";
import type { Ingredient, IngredientUnit, VendorItem } from "../stock";
import { OPENED } from ".";

const larger = (ID: number, NAME: string, SIZE: number, INGREDIENT_ID: number | null = null, DEFAULT_COST = 0) => {
  return { ID, NAME, SIZE, INGREDIENT_ID, DEFAULT_COST };
};

/** `SIZE`: how many of their base unit they hold. */
export const exampleLargerUnits = {
  kilogram: larger(11, "kg", 1000),
  liter: larger(12, "l", 1000),
  dozen: larger(13, "dozen", 12),
  sack: larger(21, "sack of 5 kg", 5000, 1, 14_500),
  crate: larger(22, "crate of 12 liters", 12_000, 2, 1680),
  oatCase: larger(23, "case of 6 liters", 6000, 3, 1740),
  tray: larger(24, "tray of 30", 30, 5, 990),
};
const { kilogram, liter, dozen, sack, crate, oatCase, tray } = exampleLargerUnits;

const base = (ID: number, NAME: string, ...units: IngredientUnit[]): IngredientUnit => {
  return { ID, NAME, INGREDIENT_ID: null, CONVERSIONS: units.map((UNIT) => ({ TO_UNIT: UNIT.ID, UNIT })) };
};

const gram = base(1, "g", kilogram, sack);
const milliliter = base(2, "ml", liter, crate, oatCase);
const piece = base(3, "pcs", dozen, tray);
const bottle = base(4, "bottles");
export const exampleUnits = [gram, milliliter, piece, bottle];

function ingredient(
  ID: number,
  NAME: string,
  UNIT: IngredientUnit,
  STOCK: number,
  COST_PER_UNIT: Cents,
  more: Partial<Ingredient> = {},
): Ingredient {
  const shown = { [gram.ID]: kilogram, [milliliter.ID]: liter }[UNIT.ID];
  return {
    ID,
    NAME,
    SKU: `ING-${100 + ID}`,
    CURRENT_STOCK: STOCK,
    CALCULATION_TYPE: "STANDARD",
    UNIT_ID: UNIT.ID,
    UNIT,
    DISPLAY_STOCK: STOCK / (shown?.SIZE ?? 1),
    DISPLAY_UNIT: { NAME: (shown ?? UNIT).NAME },
    COST_PER_UNIT,
    VENDOR_ITEMS: [],
    STOCK,
    LAST_STOCKED: OPENED,
    ...more,
  };
}

/** The first is the one that is usually bought. */
const soldAs = (...items: [ID: number, name: string, size: number, unit: IngredientUnit, price: Cents][]) => ({
  VENDOR_ITEMS: items.map(([ID, NAME, CASE_SIZE, unit, PRICE_PER_CASE], at): VendorItem => {
    return { ID, NAME, CASE_SIZE, UNIT_ID: unit.ID, PRICE_PER_CASE, IS_DEFAULT: at === 0 ? 1 : 0 };
  }),
});

// biome-ignore format: a table
export const exampleIngredients: Ingredient[] = [
  ingredient(1, "Espresso Beans", gram, 18_000, 2900, soldAs([1, "House Blend, 5 kg", 5, kilogram, 14_500], [2, "House Blend, 1 kg", 1, kilogram, 3200])),
  ingredient(2, "Whole Milk", milliliter, 60_000, 140, soldAs([3, "Whole Milk, 12 × 1 l", 12, liter, 1680])),
  ingredient(3, "Oat Milk", milliliter, 24_000, 290, soldAs([4, "Oat Milk, 6 × 1 l", 6, liter, 1740])),
  ingredient(4, "Matcha", gram, 900, 25_000, soldAs([5, "Matcha, tin of 250 g", 250, gram, 6250])),
  ingredient(5, "Eggs", piece, 180, 35, soldAs([6, "Eggs, 5 dozen", 5, dozen, 2100])),
  ingredient(6, "Avocados", piece, 40, 120, soldAs([7, "Avocados, box of 24", 24, piece, 2880])),
  ingredient(7, "Almond Milk", milliliter, 9000, 320),
  ingredient(8, "Heavy Cream", milliliter, 5500, 680),
  ingredient(9, "Cane Sugar", gram, 12_500, 240, soldAs([8, "Cane Sugar, 10 kg", 10, kilogram, 2400])),
  ingredient(10, "Vanilla Extract", milliliter, 240, 12_000),
  ingredient(11, "Vanilla Syrup", bottle, 4, 740, {
    CHILDREN: [
      { ID: 9, NAME: "Cane Sugar", QUANTITY: 500, CURRENT_STOCK: 12_500 },
      { ID: 10, NAME: "Vanilla Extract", QUANTITY: 20, CURRENT_STOCK: 240 },
    ],
  }),
  ingredient(12, "Dark Chocolate", gram, 3400, 1800),
  ingredient(13, "Chai Concentrate", milliliter, 7000, 900),
  ingredient(14, "Filter Coffee", gram, 9500, 2100),
  ingredient(15, "Butter", gram, 6250, 980),
  ingredient(16, "Cheddar", gram, 4200, 1350),
  ingredient(17, "Sourdough Loaves", piece, 14, 450),
  ingredient(18, "Smoked Salmon", gram, 1800, 4800),
  ingredient(19, "Lavender Buds", gram, 0, 9000),
  ingredient(20, "Paper Cups", piece, 1450, 11, soldAs([9, "Paper Cups, 1,000", 1000, piece, 11_000])),
  ingredient(21, "Dish Soap", milliliter, 4000, 350, { CALCULATION_TYPE: "MANUAL" }),
];
