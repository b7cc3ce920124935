import type { Cents } from "../common";
import type { Ingredient, IngredientUnit } from "../stock";
import { OPENED } from ".";

export const exampleUnits: IngredientUnit[] = [
  { ID: 1, NAME: "gram", CONVERSIONS: [] },
  { ID: 2, NAME: "milliliter", CONVERSIONS: [] },
  { ID: 3, NAME: "piece", CONVERSIONS: [] },
];

const ingredient = (ID: number, NAME: string, UNIT_ID: number, STOCK: number, COST_PER_UNIT: Cents): Ingredient => ({
  ID,
  NAME,
  CURRENT_STOCK: STOCK,
  CALCULATION_TYPE: "UNIT",
  UNIT_ID,
  UNIT: exampleUnits[UNIT_ID - 1],
  DISPLAY_STOCK: STOCK,
  DISPLAY_UNIT: { NAME: exampleUnits[UNIT_ID - 1]!.NAME },
  COST_PER_UNIT,
  VENDOR_ITEMS: [],
  STOCK,
  LAST_STOCKED: OPENED,
});

export const exampleIngredients: Ingredient[] = [
  ingredient(1, "Espresso Beans", 1, 18_000, 3),
  ingredient(2, "Whole Milk", 2, 60_000, 1),
  ingredient(3, "Oat Milk", 2, 24_000, 1),
  ingredient(4, "Matcha", 1, 900, 25),
  ingredient(5, "Eggs", 3, 180, 35),
  ingredient(6, "Avocados", 3, 40, 120),
];
