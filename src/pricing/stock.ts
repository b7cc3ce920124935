// Warnings that the ingredients run short. They stop no sale: each check answers with a text, or null.
// This is the one place of the pricing that asks the store; without one nobody tracks the stock.

import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import type { Ingredient, ProductRecipe } from "@/records/stock";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { getStore } from "@/running";
import { productIdOf } from "./menuProducts";
import { quantityOf } from "./rollUp";

/** Whether the kitchen can make the product as it comes. */
export function areProductIngredientsAvailable(product: Product): string | null {
  const stock = fetchStock(product);
  if (!stock) return null;
  const names = stock.recipes
    .filter((entry) => entry.PRODUCT_ID && !entry.OPTION_ID && !entry.VARIANT_OPTION_ID && stock.isShort(entry, 1))
    .map((entry) => entry.NAME);
  return names.length > 0 ? `${names.join(", ")} are out of stock.` : null;
}

/** Whether an option can still be made, with the variant that is chosen. */
export function areOptionIngredientsAvailable(
  product: Product | null | undefined,
  option: CustomizationOption | null | undefined,
  group: Customization | null | undefined,
  selections: LineItemSelection[] | null | undefined,
  quantity = 1,
): string | null {
  if (!product || !option || !group || !selections) return null;
  if (group.TYPE === CUSTOMIZATION_TYPES.VARIANT) return areVariantIngredientsAvailable(product, option);
  const stock = fetchStock(product);
  const variant = selections.find((selection) => selection.MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT);
  for (const entry of stock?.recipes ?? []) {
    if (entry.OPTION_ID !== option.ID || !stock?.isShort(entry, quantity)) continue;
    if (!entry.VARIANT_OPTION_ID) return `${option.NAME} is out of stock.`;
    if (entry.VARIANT_OPTION_ID === variant?.OPTION_ID) {
      return `${option.NAME} is out of stock when paired with ${variant.OPTION_NAME}.`;
    }
  }
  return null;
}

export function areVariantIngredientsAvailable(product: Product, option: CustomizationOption): string | null {
  const stock = fetchStock(product);
  const short = stock?.recipes.find(
    (entry) => entry.VARIANT_OPTION_ID === option.ID && !entry.OPTION_ID && stock.isShort(entry, 1),
  );
  return short ? `${short.NAME} is out of stock for ${option.NAME}.` : null;
}

/** Whether so many of a product can be made with all that was chosen. */
export function areItemIngredientsAvailable(
  product: Product,
  selections: LineItemSelection[],
  quantity: number,
): string | null {
  const stock = product.CUSTOMIZATIONS ? fetchStock(product) : null;
  if (!stock) return null;
  const chosen = new Map(selections.map((selection) => [selection.OPTION_ID, selection]));
  const needs = new Map<number, number>();
  for (const { ID, PRODUCT_ID, OPTION_ID, VARIANT_OPTION_ID, RECIPE_COST } of stock.recipes) {
    if (!PRODUCT_ID || (OPTION_ID && !chosen.has(OPTION_ID))) continue;
    if (VARIANT_OPTION_ID && !chosen.has(VARIANT_OPTION_ID)) continue;
    const times = (OPTION_ID ? chosen.get(OPTION_ID)!.QUANTITY : 1) * quantity;
    needs.set(ID, (needs.get(ID) ?? 0) + RECIPE_COST * times);
  }
  for (const [id, need] of [...needs].sort(([a], [b]) => a - b)) {
    const supply = stock.supplies.get(id);
    if (supply && need + (stock.usage.get(id) ?? 0) > supply.CURRENT_STOCK) return `${supply.NAME} is out of stock.`;
  }
  return null;
}

/** What the cart's lines use already, by ingredient. Every entry of a recipe counts, whatever was chosen. */
export function fetchCartIngredientUsage(): Map<number, number> {
  const state = getStore()?.getState();
  return state ? cartUsage(state.cart.items, state.menu.products) : new Map();
}

interface Stock {
  recipes: ProductRecipe[];
  supplies: Map<number, Ingredient>;
  usage: Map<number, number>;
  isShort(entry: ProductRecipe, quantity: number): boolean;
}

function fetchStock(product: Product): Stock | null {
  const state = getStore()?.getState();
  if (!state || !product.RECIPES) return null;
  if (locationSetting(state.shop.settings, "SUPPLY_CHAIN_TRACKING_ENABLED") === "0") return null;
  const supplies = indexSupplies(state.supply.data);
  const usage = cartUsage(state.cart.items, state.menu.products);
  const isShort = ({ ID, RECIPE_COST }: ProductRecipe, quantity: number) =>
    (supplies.get(ID)?.CURRENT_STOCK ?? 0) < RECIPE_COST * quantity + (usage.get(ID) ?? 0);
  return { recipes: product.RECIPES, supplies, usage, isShort };
}

// Every tile of the register asks each time it draws, so both are worked out once for each state of the lists.
const indexSupplies = rememberLast((supplies: Ingredient[]) => new Map(supplies.map((supply) => [supply.ID, supply])));

const cartUsage = rememberLast((items: LineItem[], products: Product[]) => {
  const sold = new Map<number, number>();
  for (const line of items) sold.set(productIdOf(line), (sold.get(productIdOf(line)) ?? 0) + quantityOf(line));
  const usage = new Map<number, number>();
  for (const product of products) {
    const quantity = sold.get(product.ID);
    if (!quantity) continue;
    for (const { ID, RECIPE_COST } of product.RECIPES ?? []) {
      usage.set(ID, (usage.get(ID) ?? 0) + RECIPE_COST * quantity);
    }
  }
  return usage;
});

/** The answer to the same lists is the same: the store never changes them in place. */
function rememberLast<Args extends unknown[], Result>(work: (...args: Args) => Result): (...args: Args) => Result {
  let last: { args: Args; result: Result } | undefined;
  return (...args) => {
    if (!last?.args.every((arg, index) => arg === args[index])) last = { args, result: work(...args) };
    return last.result;
  };
}
