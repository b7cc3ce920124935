// The bakery case with its buttons, rules and last days, what the drinks are made of, and what has been ordered.
import { DAY, HOUR, MINUTE } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleIngredients } from "@/records/examples/stock";
import { type ProductRecipe, STOCK_LOG_TYPES, STOCK_RULE_TYPES } from "@/records/stock";
import { dayjs, getTimezoneMilliOffset } from "@/values/dates";
import type { OrderedItem } from "../office/ingredients";
import type { Office } from "../office/office";
import { addBatch, logCount } from "../office/stock";
import { makeDice } from "./dice";

/**
 * The order matters: the log reads the lifetimes that `seedBakery` stores.
 */
export function seedStock(office: Office): void {
  office.db.change(() => {
    // The counter serves as a mark that the seed has run: the first call gets 1 and goes on, later
    // calls get more and stop. It is drawn inside the change, together with the records it stands
    // for.
    if (office.db.next("stockSeed") > 1) return;
    seedBakery(office);
    seedLog(office);
    seedRecipes(office);
    seedPurchaseOrders(office);
  });
}

/**
 * The case holds these five. Their data here is that of the examples, not what the office has
 * stored since.
 */
const { croissant, almondCroissant, painAuChocolat, cinnamonRoll, lemonTart } = exampleProducts;
/** With how many are baked each morning. */
export const bakery = [
  [croissant, 30],
  [almondCroissant, 8],
  [painAuChocolat, 18],
  [cinnamonRoll, 12],
  [lemonTart, 8],
] as const;
/**
 * Milliseconds after midnight, so 6:00. The reset rules, the log and the older history share it.
 */
export const BAKED_AT = 6 * HOUR;

/** The log that ends with today's counts has four mornings, from this day's on. */
export const firstLoggedDay = () =>
  dayjs()
    .subtract(BAKED_AT + HOUR)
    .startOf("day")
    .subtract(3, "day");

/**
 * A product's place in `bakery` determines the IDs of its records: the third, at index 2, gets
 * buttons 21 and 22 and rule 23. Moving a product in that list therefore renumbers them.
 */
function seedBakery(office: Office) {
  const now = Date.now();
  for (const [at, [{ ID, INVENTORY_ID }, QUANTITY]] of bakery.entries()) {
    const product = office.products.get(ID)!;
    // In minutes, so 1440 for the two that keep for one day. The others have no lifetime and get
    // no batch below.
    const LIFETIME = [cinnamonRoll.ID, lemonTart.ID].includes(ID) ? DAY / MINUTE : null;
    office.products.put({ ...product, LIFETIME, DATE_INVENTORY_UPDATED: now - (at + 1) * 17 * MINUTE });
    const own = { INVENTORY_ID: INVENTORY_ID!, TYPE: STOCK_RULE_TYPES.ADD };
    office.stockButtons.put({ ...own, ID: at * 10 + 1, QUANTITY: 6 });
    office.stockButtons.put({ ...own, ID: at * 10 + 2, QUANTITY: 12 });
    // TYPE comes after `own`, so RESET replaces the ADD that the buttons use.
    office.stockRules.put({
      ...own,
      ID: at * 10 + 3,
      TYPE: STOCK_RULE_TYPES.RESET,
      QUANTITY,
      DAYS: [0, 1, 2, 3, 4, 5, 6],
      OFFSET: BAKED_AT + getTimezoneMilliOffset(new Date()),
      DATE_CHECKED: now,
    });
    if (!LIFETIME) continue;
    // Two pieces that have already expired: the cinnamon rolls three hours ago, the lemon tarts
    // four.
    addBatch(office, { PRODUCT_ID: ID, NAME: product.NAME, QUANTITY: 2, DATE_EXPIRED: now - at * HOUR, IS_DUE: true });
  }
}

/** Each morning the rule fills the case and sales empty it; the last day ends with what is there now. */
function seedLog(office: Office) {
  const dice = makeDice(21);
  const changes = [3, 2, 1, 0].flatMap((daysAgo) => {
    // `firstLoggedDay` moves on an hour after baking. At 6:30 the last morning is therefore still
    // yesterday's, and the last day has at least an hour in which to place its sales.
    const morning =
      firstLoggedDay()
        .add(3 - daysAgo, "day")
        .valueOf() + BAKED_AT;
    // Sales spread over nine hours, or up to now if the last day is younger: at 10:00 that leaves
    // four hours.
    const open = Math.min(9 * HOUR, Date.now() - morning);
    return bakery.flatMap(([product, baked]) => {
      // Earlier days end with 0 to 2 left over. The last one must end with the product's count: of
      // 30 baked with 12 still there, 18 were sold. The count must not be above the number baked.
      const sold = baked - (daysAgo ? dice.between(0, 2) : product.INVENTORY!);
      const times = Array.from({ length: sold }, () => morning + dice.between(MINUTE, open)).sort((a, b) => a - b);
      // The first entry is the morning's filling, and each sale after it leaves one less.
      return [morning, ...times].map((time, at) => ({ product, time, STOCK: baked - at, isRule: at === 0 }));
    });
  });
  // The last logged stock of each product, from which the next change is worked out. This needs
  // the entries in order of time.
  const held = new Map<number, number>();
  for (const { product, time, STOCK, isRule } of changes.sort((a, b) => a.time - b.time)) {
    // The first morning logs +30 croissants. If 2 are left over, the next one logs +28 to reach 30
    // again.
    const QUANTITY = STOCK - (held.get(product.ID) ?? 0);
    const { LIFETIME } = office.products.get(product.ID)!;
    // Just the morning's filling can expire. LIFETIME is in minutes and is turned into
    // milliseconds here.
    const DATE_EXPIRED = isRule && LIFETIME ? time + LIFETIME * MINUTE : null;
    const TYPE = isRule ? STOCK_LOG_TYPES.RULE : STOCK_LOG_TYPES.SALE;
    logCount(office, product, { TYPE, QUANTITY, STOCK, DATE_CREATED: time, DATE_EXPIRED });
    held.set(product.ID, STOCK);
  }
}

/**
 * The name must match exactly, since callers read the result without a check.
 */
const named = (name: string) => exampleIngredients.find(({ NAME }) => NAME === name)!;
/**
 * In base units, and shared by all the espresso drinks.
 */
const shot = { "Espresso Beans": 18 };
/** What one sale takes, in base units. */
const recipes: Partial<Record<keyof typeof exampleProducts, Record<string, number>>> = {
  espresso: shot,
  macchiato: shot,
  cortado: shot,
  cappuccino: shot,
  latte: shot,
  flatWhite: shot,
  americano: shot,
  icedLatte: shot,
  mocha: { ...shot, "Dark Chocolate": 25 },
  drip: { "Filter Coffee": 20 },
  chai: { "Chai Concentrate": 120 },
  eggSandwich: { Eggs: 1, Cheddar: 30 },
  omelette: { Eggs: 3, Butter: 15 },
  salmonBagel: { "Smoked Salmon": 60 },
};
/** And what an option takes, by the start of its name. */
const optionRecipes: [option: string, ingredient: string, amount: number][] = [
  ["Whole", "Whole Milk", 220],
  ["Oat", "Oat Milk", 220],
  ["Almond", "Almond Milk", 220],
  ["Vanilla", "Vanilla Syrup", 0.03],
];

/**
 * Replaces a product's whole recipe with the fixed amounts and one entry for each option that
 * matches.
 */
function seedRecipes(office: Office) {
  for (const [key, amounts] of Object.entries(recipes)) {
    const product = office.products.get(exampleProducts[key as keyof typeof exampleProducts].ID)!;
    // Without an OPTION_ID the entry belongs to the product itself, whichever options are chosen.
    const entry = (NAME: string, RECIPE_COST: number, OPTION_ID: number | null = null): ProductRecipe => {
      return { ID: named(NAME).ID, NAME, RECIPE_COST, PRODUCT_ID: product.ID, OPTION_ID, VARIANT_OPTION_ID: null };
    };
    // Options are looked up in the milk and syrup groups alone, so an option elsewhere whose name
    // starts with "Whole" gets no milk. The test is case-sensitive.
    const options = product.CUSTOMIZATIONS.filter(({ NAME }) => /Milk|Syrup/.test(NAME)).flatMap((g) => g.OPTIONS);
    const RECIPES = [
      ...Object.entries(amounts).map(([name, amount]) => entry(name, amount)),
      ...optionRecipes.flatMap(([start, name, amount]) =>
        options.filter(({ NAME }) => NAME.startsWith(start)).map(({ ID }) => entry(name, amount, ID)),
      ),
    ];
    office.products.put({ ...product, RECIPES });
  }
}

function seedPurchaseOrders(office: Office) {
  // Takes the ingredient's first vendor item, which must exist and have a case size, a unit and a
  // price. ID and NAME are the vendor's, and INGREDIENT_ID leads back to the ingredient.
  const cases = ([name, QUANTITY]: [string, number]): OrderedItem => {
    const { ID: INGREDIENT_ID, SKU = null, VENDOR_ITEMS } = named(name);
    const { ID, NAME, CASE_SIZE, UNIT_ID, PRICE_PER_CASE } = VENDOR_ITEMS![0]!;
    const price = { AMOUNT: PRICE_PER_CASE!, AMOUNT_TAX: 0, TOTAL: PRICE_PER_CASE! };
    return { ID, NAME, SKU, QUANTITY, INGREDIENT_ID, CASE_SIZE: CASE_SIZE!, UNIT_ID: UNIT_ID!, ...price };
  };
  // `days` counts from today, with delivery at 10:00, so 0 is this morning. Order 1 gets the
  // number 1041.
  const order = (ID: number, VENDOR_NAME: string, STATUS: string, days: number, items: Record<string, number>) =>
    office.purchaseOrders.put({
      ID,
      LOCATION_ID: exampleLocation.ID,
      PO_NUMBER: 1040 + ID,
      VENDOR_NAME,
      STATUS,
      DELIVERY_DATE: dayjs().startOf("day").add(days, "day").hour(10).valueOf(),
      ITEMS: Object.entries(items).map(cases),
    });
  // The quantities are cases, not base units.
  order(1, "Northlight Roasters", "SENT", 1, { "Espresso Beans": 4, Matcha: 2 });
  order(2, "Alder Bay Dairy", "SENT", 0, { "Whole Milk": 6, "Oat Milk": 4, Eggs: 2 });
  order(3, "Harbor Wholesale", "DRAFT", 4, { "Cane Sugar": 2, "Paper Cups": 3, Avocados: 2 });
}
