// What products are made of. Stock is kept in each ingredient's base unit, and every change of it is logged.
import type { Cents, Time } from "@/records/common";
import { exampleIngredients, exampleLargerUnits } from "@/records/examples/stock";
import type { Product } from "@/records/menu";
import type { Ingredient, IngredientCount, PurchaseOrder, PurchaseOrderItem } from "@/records/stock";
import type { LineItem } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import type { Tell } from "../counter/cardReader";
import type { Database } from "./database";
import type { Located } from "./located";
import type { Office } from "./office";
import type { OfficeLine } from "./tickets";

interface IngredientLogEntry {
  ID: number;
  INGREDIENT_ID: number;
  TYPE: "SALE" | "STOCK" | "WASTE" | "PRODUCTION" | "PURCHASE" | "COUNT" | "RESET";
  /** Below 0: it was used. */
  STOCK_DELTA: number;
  DATE_CREATED: Time;
  /** What one display unit was worth then. */
  UNIT_COST?: Cents;
  COST?: Cents;
  WASTE_TYPE_ID?: number;
  EMPLOYEE_ID?: number;
}

/** One of its `QUANTITY` holds `CASE_SIZE` of the unit. */
export type OrderedItem = PurchaseOrderItem & { INGREDIENT_ID: number; CASE_SIZE: number; UNIT_ID: number };

export const ingredientTables = (db: Database) => ({
  ingredients: db.table<Ingredient>("ingredients", exampleIngredients),
  ingredientLog: db.table<IngredientLogEntry>("ingredientLog", []),
  purchaseOrders: db.table<Located<Omit<PurchaseOrder, "ITEMS"> & { ITEMS: OrderedItem[] }>>("purchaseOrders", []),
  ingredientCounts: db.table<Located<IngredientCount>>("ingredientCounts", []),
});

export const ingredientCache = ({ office }: Call) => ({
  ingredients: Object.fromEntries(office.ingredients.list().map((ingredient) => [ingredient.ID, ingredient])),
});

export function findIngredient(office: Office, id: unknown): Ingredient {
  const ingredient = office.ingredients.get(Number(id));
  if (!ingredient) throw new Refusal("INGREDIENT_INVALID", `No such ingredient: ${id}`);
  return ingredient;
}

const largerUnits = Object.values(exampleLargerUnits);

/** How many of its base unit this one holds. What is thrown away may be given in another ingredient's cases, too. */
export function sizeOf({ ID, NAME, UNIT_ID, UNIT }: Ingredient, id: unknown, isWaste = false): number {
  if (id === UNIT_ID) return 1;
  const unit = largerUnits.find((each) => each.ID === id && (isWaste || (each.INGREDIENT_ID ?? ID) === ID));
  if (unit && UNIT?.CONVERSIONS?.some(({ TO_UNIT }) => TO_UNIT === id)) return unit.SIZE;
  throw new Refusal("UNIT_INVALID", `${NAME} can't be given in unit ${id}`);
}

export const displaySizeOf = ({ DISPLAY_UNIT }: Ingredient): number =>
  largerUnits.find(({ NAME }) => NAME === DISPLAY_UNIT?.NAME)?.SIZE ?? 1;

type Change = Omit<IngredientLogEntry, "ID" | "INGREDIENT_ID" | "DATE_CREATED" | "UNIT_COST">;

/** The one way to change an ingredient's stock. */
export function changeStock(office: Office, tell: Tell, id: number, change: Change): void {
  const ingredient = findIngredient(office, id);
  const STOCK_DELTA = round(change.STOCK_DELTA);
  if (!STOCK_DELTA) return;
  const STOCK = round(ingredient.CURRENT_STOCK + STOCK_DELTA);
  const stock = { ID: id, STOCK, CURRENT_STOCK: STOCK, DISPLAY_STOCK: round(STOCK / displaySizeOf(ingredient), 6) };
  const { TYPE, COST } = change;
  const price = TYPE === "PURCHASE" &&
    COST && { COST_PER_UNIT: Math.round((COST / STOCK_DELTA) * displaySizeOf(ingredient)) };
  office.ingredients.put({ ...ingredient, ...stock, ...price });
  const entry = logIngredient(office, { ...change, STOCK_DELTA, INGREDIENT_ID: id, DATE_CREATED: Date.now() });
  tell("INGREDIENT_LOG_INSERT", { ...entry, STOCK });
  tell("INGREDIENT_UPDATE", stock);
}

/** Only writes it down. */
export const logIngredient = (office: Office, entry: Omit<IngredientLogEntry, "ID" | "UNIT_COST">) => {
  const UNIT_COST = findIngredient(office, entry.INGREDIENT_ID).COST_PER_UNIT;
  return office.ingredientLog.put({ ID: office.db.next("ingredientLog"), UNIT_COST, ...entry });
};

const round = (amount: number, decimals = 3) => Number(amount.toFixed(decimals));

/**
 * A sale is never refused for its ingredients: their stock may fall below 0. Of a line that was sent before, only the
 * difference goes, or comes back.
 */
export function takeIngredients(office: Office, lines: OfficeLine[], tell: Tell): void {
  for (const line of lines) {
    const product = line.TYPE === "PRODUCT" ? office.products.get(Number(line.OBJECT_ID)) : undefined;
    if (!product) continue;
    const used = ingredientsOf(product, line);
    const before = line.SENT ? ingredientsOf(product, line.SENT) : new Map<number, number>();
    for (const id of new Set([...used.keys(), ...before.keys()])) {
      const STOCK_DELTA = (before.get(id) ?? 0) - (used.get(id) ?? 0);
      if (office.ingredients.get(id)) changeStock(office, tell, id, { TYPE: "SALE", STOCK_DELTA });
    }
  }
}

/** How much of each ingredient a line uses, by the recipes of its product and of the options that were chosen. */
export function ingredientsOf(
  { RECIPES = [] }: Product,
  { SELECTIONS, QUANTITY }: Pick<LineItem, "SELECTIONS" | "QUANTITY">,
): Map<number, number> {
  const timesOf = (option: number | null) =>
    option ? (SELECTIONS?.find(({ OPTION_ID }) => OPTION_ID === option)?.QUANTITY ?? 0) : 1;
  const used = new Map<number, number>();
  for (const { ID, RECIPE_COST, OPTION_ID, VARIANT_OPTION_ID } of RECIPES) {
    const times = timesOf(VARIANT_OPTION_ID) && timesOf(OPTION_ID) * QUANTITY;
    if (times) used.set(ID, (used.get(ID) ?? 0) + RECIPE_COST * times);
  }
  return used;
}
