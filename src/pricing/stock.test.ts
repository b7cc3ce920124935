/*
 * Checks the texts that warn of missing ingredients, and what a shortage does to selections.
 * `stock` puts a small state in place of the store, with supplies, settings and a cart of lattes,
 * and the checks read it from there. Each test therefore calls `stock` before it asks anything,
 * and the store is taken away again after each test. Recipe entries tie an ingredient to the
 * product, an option, a variant, or an option together with a variant.
 */
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import type { ProductRecipe } from "@/records/stock";
import type { LineItemSelection } from "@/records/tickets";
import { setRunning } from "@/running";
import { group, product } from "./fixtures";
import { fetchLineItem } from "./lines";
import { fetchDefaultProductSelections } from "./products";
import { selectModifierOption } from "./selections";
import {
  areItemIngredientsAvailable,
  areOptionIngredientsAvailable,
  areProductIngredientsAvailable,
  areVariantIngredientsAvailable,
  fetchCartIngredientUsage,
} from "./stock";

/**
 * `ID` is the ingredient's, and `RECIPE_COST` is how much of it one unit uses. With both option
 * fields null, the entry belongs to the product itself.
 */
const uses = (ID: number, NAME: string, RECIPE_COST: number, more: Partial<ProductRecipe> = {}): ProductRecipe => ({
  ID,
  NAME,
  RECIPE_COST,
  PRODUCT_ID: 9,
  OPTION_ID: null,
  VARIANT_OPTION_ID: null,
  ...more,
});
const sizes = group(1, CUSTOMIZATION_TYPES.VARIANT, [400, { PRICE: 600, MODIFIER: 2 }]);
const milks = group(2, CUSTOMIZATION_TYPES.SINGLE_SELECT, [0, 100], { DEFAULT_OPTION: 21 });
const [small, large] = sizes.OPTIONS as [(typeof sizes.OPTIONS)[0], (typeof sizes.OPTIONS)[0]];
const toppings = group(3, CUSTOMIZATION_TYPES.MULTI_SELECT_FIXED, [150, 150]);
const oat = milks.OPTIONS[1]!;
/**
 * Ingredient 5 never gets a supply record from `stock`, which counts as having none, so the first
 * topping is short whenever the large size is chosen.
 */
const latte = product([sizes, milks, toppings], {
  RECIPES: [
    uses(1, "Beans", 200),
    uses(2, "Oat Milk", 10, { OPTION_ID: oat.ID }),
    uses(3, "Large Lids", 1, { OPTION_ID: oat.ID, VARIANT_OPTION_ID: large.ID }),
    uses(4, "Large Cups", 1, { VARIANT_OPTION_ID: large.ID }),
    uses(5, "Whole Cookies", 1, { OPTION_ID: toppings.OPTIONS[0]!.ID, VARIANT_OPTION_ID: large.ID }),
  ],
});

/** What the supply list holds of ingredients 1, 2, 3 and 4, and how many lattes are in the cart. */
function stock(amounts: number[], inCart = 0, settings: Record<string, string> = {}) {
  // The cart's line carries its product ID as text, and its use must still be counted for product
  // 9.
  const items = inCart ? [{ ...fetchLineItem({ product: latte, quantity: inCart }), OBJECT_ID: "9" }] : [];
  const data = amounts.map((CURRENT_STOCK, index) => ({ ID: index + 1, NAME: `Supply ${index + 1}`, CURRENT_STOCK }));
  // New lists on each call matter: `stock.ts` remembers its last answers by the identity of the
  // lists and would otherwise repeat old ones.
  const state = { shop: { settings }, supply: { data }, cart: { items }, menu: { products: [latte] } };
  setRunning({ store: { getState: () => state } as never });
}
const choose = (...options: { ID: number }[]) =>
  options.reduce<LineItemSelection[]>((chosen, { ID }) => {
    // Groups are numbered from 1 in their order, so option 21 is found in the group at index 1.
    const tapped = latte.CUSTOMIZATIONS[Math.floor(ID / 10) - 1]!;
    // Without a product there is no stock check and no repricing, so a choice can be set up
    // whatever the supplies are.
    return selectModifierOption(null, tapped, chosen, tapped.OPTIONS[ID % 10]!);
  }, []);

afterEach(() => setRunning({ store: null }));

test("a product counts what the cart uses already", () => {
  // One latte in the cart and one more need 400 of the 500 beans; with two in the cart it would be
  // 600.
  stock([500, 9, 9, 9], 1);
  expect(areProductIngredientsAvailable(latte)).toBeNull();
  stock([500, 9, 9, 9], 2);
  expect(areProductIngredientsAvailable(latte)).toBe("Beans are out of stock.");
  expect(fetchCartIngredientUsage().get(4)).toBe(2); // chosen or not
  // No supply records at all: both ingredients count as 0, and the names come from the recipe.
  stock([]);
  const RECIPES = [uses(1, "Beans", 1), uses(5, "Water", 1)];
  expect(areProductIngredientsAvailable({ ...latte, RECIPES })).toBe("Beans, Water are out of stock.");
});

test("an option is short by itself, or with one variant alone", () => {
  // Oat milk is just enough for one, 10 of 10, and lids are gone. So the option fails only beside
  // the large size, or by itself at a quantity of 2, which needs 20.
  stock([999, 10, 0, 0]);
  const check = (...chosen: { ID: number }[]) => areOptionIngredientsAvailable(latte, oat, milks, choose(...chosen));
  expect(check(small)).toBeNull();
  expect(check(large)).toBe("Option 21 is out of stock when paired with Option 11.");
  expect(areOptionIngredientsAvailable(latte, oat, milks, [], 2)).toBe("Option 21 is out of stock.");
  expect(areOptionIngredientsAvailable(latte, large, sizes, [])).toBe("Large Cups is out of stock for Option 11.");
  expect(areVariantIngredientsAvailable(latte, small)).toBeNull();
});

test("an item needs its options times its quantity", () => {
  // Two portions of oat milk in each of three lattes take 10 * 2 * 3 = 60, so 60 in stock is
  // enough and 59 is not.
  const chosen = choose(small, oat).map((selection) => ({ ...selection, QUANTITY: 2 }));
  stock([999, 60, 0, 0]);
  expect(areItemIngredientsAvailable(latte, chosen, 3)).toBeNull();
  stock([999, 59, 0, 0]);
  expect(areItemIngredientsAvailable(latte, chosen, 3)).toBe("Supply 2 is out of stock.");
});

test("a shortage keeps defaults off, takes options away with a new variant, and warns at a tap", () => {
  // Only the lids are at 0, which rules out oat milk with the large size.
  stock([999, 99, 0, 99]);
  expect(fetchDefaultProductSelections(latte)).toHaveLength(1);
  // Milk and cookie go together; the next topping bears the price of its group.
  expect(selectModifierOption(latte, sizes, choose(oat, ...toppings.OPTIONS), large)).toMatchObject([
    { OPTION_ID: toppings.OPTIONS[1]!.ID, AMOUNT: 300 },
    { OPTION_ID: large.ID },
  ]);
  const warn = jest.fn();
  // The tap goes through despite the warning: the large size and the oat milk are both in the
  // list.
  expect(selectModifierOption(latte, milks, choose(large), oat, 1, warn)).toHaveLength(2);
  expect(warn).toHaveBeenCalledWith(
    "Option 21 is out of stock when paired with Option 11. Are you sure you want to select it?",
  );
});

test("nobody is warned when the location doesn't track its stock, nor without a store", () => {
  // With no supplies every ingredient would be short, so the null below can only come from the
  // setting.
  stock([], 0, { SUPPLY_CHAIN_TRACKING_ENABLED: "0" });
  expect(areProductIngredientsAvailable(latte)).toBeNull();
  setRunning({ store: null });
  expect(areItemIngredientsAvailable(latte, [], 1)).toBeNull();
});
