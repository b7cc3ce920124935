// The counts of products, with their buttons, rules and expirations.
import type { Product } from "@/records/menu";
import { STOCK_LOG_TYPES, STOCK_RULE_TYPES } from "@/records/stock";
import { type Call, Refusal, type Routes } from "../call";
import type { Table } from "../office/database";
import { FIRST_ID } from "../office/located";
import { findProduct } from "../office/menu";
import { rowsOf, type StockRule, setCount, trimBatches } from "../office/stock";

export const stockRoutes: Routes = {
  "PATCH inventory/product/:product": (call) =>
    setCount(call.office, call.tell, countedOf(call), newCount(call), STOCK_LOG_TYPES.KITCHEN),
  "POST inventory/product/:product/lifetime": (call) => {
    // Null takes the lifetime away. A missing one isn't null and is refused by readCount.
    const LIFETIME = call.body.LIFETIME === null ? null : readCount(call.body.LIFETIME);
    update(call, countedOf(call), { LIFETIME });
  },
  "POST inventory/toggle": (call) => {
    const { office, tell, list } = call;
    for (const { ID, INVENTORY } of list<{ ID: number | string; INVENTORY: unknown }>("PRODUCTS")) {
      const product = findProduct(office, ID);
      // Null ends the counting, which is not the same as a count of 0. The batches are emptied in
      // a step of their own, since update touches nothing but the product.
      if (INVENTORY === null) {
        trimBatches(office, tell, product.ID, 0);
        update(call, product, { INVENTORY });
      } else {
        // Buttons and rules are tied to INVENTORY_ID, so a product gets one when it is first
        // counted. Ending the count leaves it in place, and they apply again once counting
        // resumes. The product that update returns has to be used from here on, as the old one
        // lacks the new id.
        const counted = product.INVENTORY_ID
          ? product
          : update(call, product, { INVENTORY_ID: office.db.next("inventory", FIRST_ID) });
        setCount(office, tell, counted, readCount(INVENTORY), STOCK_LOG_TYPES.BULK);
      }
    }
  },
  "POST inventory/expiry/:id": (call) => {
    const { office, tell } = call;
    // Refused unless the batch is due, even if it exists.
    const { ID, PRODUCT_ID, QUANTITY, IS_DUE } = find(call, office.stockBatches);
    if (!IS_DUE) throw new Refusal("RECORD_NOT_FOUND");
    // What was sold since the device drew its row is gone already.
    const thrownAway = Math.min(readCount(call.body.QUANTITY), QUANTITY);
    const product = findProduct(office, PRODUCT_ID);
    office.stockBatches.remove(ID);
    // Devices lower the count by themselves on hearing this: the new count has to come after it.
    tell("STOCK_REMOVE", { ID, QUANTITY: thrownAway, PRODUCT: PRODUCT_ID });
    // If 8 are reported from a batch of 5, only 5 are taken off; with a count of 3 that would give
    // -2, so it stops at 0.
    setCount(office, tell, product, Math.max(product.INVENTORY! - thrownAway, 0), STOCK_LOG_TYPES.EXPIRY);
  },

  "POST inventory/product/:product/button": (call) =>
    call.office.stockButtons.put({
      ID: call.office.db.next("stockRule", FIRST_ID),
      INVENTORY_ID: countedOf(call).INVENTORY_ID!,
      TYPE: STOCK_RULE_TYPES.ADD,
      QUANTITY: call.number("QUANTITY"),
    }),
  /** With one id it is a button. */
  "PATCH inventory/rule/:id": (call) =>
    call.office.stockButtons.put({ ...find(call, call.office.stockButtons), QUANTITY: call.number("QUANTITY") }),
  "DELETE inventory/button/:id": (call) => call.office.stockButtons.remove(find(call, call.office.stockButtons).ID),

  "POST inventory/rule/:product": (call) => putRule(call, call.office.db.next("stockRule", FIRST_ID)),
  "PATCH inventory/rule/:product/:id": (call) => putRule(call, ruleOf(call).ID),
  "DELETE inventory/rule/:product/:id": (call) => call.office.stockRules.remove(ruleOf(call).ID),
};

/**
 * Null and undefined both mean that the product isn't counted, while 0 is a count. The handlers
 * lean on this check wherever they use INVENTORY without testing it.
 */
function countedOf({ office, param }: Call): Product {
  const product = findProduct(office, param("product"));
  if (product.INVENTORY == null) throw new Refusal("INVENTORY_INVALID", `${product.NAME} isn't counted`);
  return product;
}

/** A button's quantity is added to the count as it is by now: the sender may not know of every sale. */
function newCount(call: Call): number {
  // Without a button, QUANTITY is the new count itself, not a difference.
  if (call.body.BUTTON == null) return readCount(call.body.QUANTITY);
  const button = call.office.stockButtons.get(call.number("BUTTON"));
  const product = countedOf(call);
  // Covers an unknown button too: its INVENTORY_ID is undefined and doesn't match the product's.
  if (button?.INVENTORY_ID !== product.INVENTORY_ID) throw new Refusal("RECORD_NOT_FOUND");
  // With a count of 3, a button of 2 gives 5 and one of -5 gives 0.
  return Math.max(product.INVENTORY! + button!.QUANTITY, 0);
}

/**
 * Nothing is converted before the check, so "3", 2.5, -1 and null are all refused.
 */
function readCount(count: unknown): number {
  if (Number.isSafeInteger(count) && Number(count) >= 0) return Number(count);
  throw new Refusal("QUANTITY_INVALID", `${JSON.stringify(count)} is no whole number of 0 or more`);
}

function find<Item extends { ID: number }>({ param }: Call, table: Table<Item>): Item {
  const item = table.get(Number(param("id")));
  if (!item) throw new Refusal("RECORD_NOT_FOUND");
  return item;
}

/**
 * Devices hear only the changed fields with the ID, while the table gets the whole product.
 * Returns what was stored; the product passed in stays as it was.
 */
function update({ office, tell }: Call, product: Product, fields: Partial<Product>): Product {
  tell("PRODUCT_UPDATE", { ID: product.ID, ...fields });
  return office.products.put({ ...product, ...fields });
}

/**
 * The rule has to belong to the product in the path, so an id under another product is refused
 * like an unknown one.
 */
function ruleOf(call: Call): StockRule {
  const rule = find(call, call.office.stockRules);
  if (rule.INVENTORY_ID !== countedOf(call).INVENTORY_ID) throw new Refusal("RECORD_NOT_FOUND");
  return rule;
}

/**
 * Serves new and changed rules alike: the record is written whole, so a change has to send all its
 * fields again. Only the ID tells the two apart.
 */
function putRule(call: Call, ID: number) {
  // Repeated days count once: [1, 1, 3] becomes [1, 3]. An empty list is refused, because every()
  // alone would accept it.
  const DAYS = [...new Set(call.list<number>("DAYS"))];
  if (!DAYS.length || !DAYS.every((day) => Number.isInteger(day) && day >= 0 && day <= 6)) {
    throw new Refusal("REQUEST_INVALID", "A rule needs days from 0 to 6");
  }
  // DATE_CHECKED is set to now for a changed rule as well as for a new one.
  return rowsOf(
    call.office.stockRules.put({
      ID,
      INVENTORY_ID: countedOf(call).INVENTORY_ID!,
      DAYS,
      OFFSET: call.number("TIME"),
      TYPE: call.body.RESET ? STOCK_RULE_TYPES.RESET : STOCK_RULE_TYPES.ADD,
      QUANTITY: call.number("QUANTITY"),
      DATE_CHECKED: Date.now(),
    }),
  );
}
