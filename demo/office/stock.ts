// The counts of products: every change is logged, and stock that was added under a lifetime is followed until it is
// sold or has expired. Like the menu, they are the same at both locations.
import { DAY, MINUTE, type Time } from "@/records/common";
import type { Product } from "@/records/menu";
import { type InventoryButton, type InventoryLogEntry, type InventoryRule, STOCK_LOG_TYPES } from "@/records/stock";
import type { Call } from "../call";
import type { Tell } from "../counter/cardReader";
import type { Database } from "./database";
import { FIRST_ID } from "./located";
import type { Office } from "./office";
import { sum } from "./sum";
import type { OfficeLine } from "./tickets";

export interface StockRule extends Omit<InventoryRule, "DAY"> {
  DAYS: number[];
  /** Its times up to here are done with. */
  DATE_CHECKED: Time;
}

/** What is left of stock that was added at one time. Once `IS_DUE`, it waits for somebody to confirm it. */
interface StockBatch {
  ID: number;
  PRODUCT_ID: number;
  NAME: string;
  QUANTITY: number;
  DATE_EXPIRED: Time;
  IS_DUE: boolean;
}

export const stockTables = (db: Database) => ({
  stockRules: db.table<StockRule>("stockRules", []),
  stockButtons: db.table<InventoryButton>("stockButtons", []),
  stockLog: db.table<InventoryLogEntry>("stockLog", []),
  stockBatches: db.table<StockBatch>("stockBatches", []),
});

/** Devices get the last week of the log; reports read all of it. */
export const stockCache = ({ office }: Call) => ({
  rules: office.stockRules.list().flatMap(rowsOf),
  buttons: office.stockButtons.list(),
  consumptions: office.stockLog.filter(({ DATE_CREATED }) => DATE_CREATED > Date.now() - 7 * DAY),
  expires: office.stockBatches.filter(({ IS_DUE }) => IS_DUE),
});

export const rowsOf = ({ DAYS, DATE_CHECKED: _, ...rule }: StockRule): InventoryRule[] =>
  DAYS.map((day) => ({ ...rule, DAY: day }));

/** The one way to change a count. `TYPE` is one of `STOCK_LOG_TYPES`. */
export function setCount(office: Office, tell: Tell, product: Product, STOCK: number, TYPE: number, now = Date.now()) {
  const { ID, NAME, LIFETIME } = product;
  const QUANTITY = STOCK - (product.INVENTORY ?? 0);
  const isFresh = QUANTITY > 0 && TYPE !== STOCK_LOG_TYPES.SALE; // what comes back from an order isn't
  const DATE_EXPIRED = isFresh && LIFETIME ? now + LIFETIME * MINUTE : null;
  office.products.put({ ...product, INVENTORY: STOCK, DATE_INVENTORY_UPDATED: now });
  tell("PRODUCT_QUANTITY_UPDATE", { id: ID, quantity: STOCK });
  const entry = { TYPE, QUANTITY, STOCK, DATE_CREATED: now, DATE_EXPIRED };
  tell("CONSUMPTION_INSERT", logCount(office, product, entry));
  if (DATE_EXPIRED) addBatch(office, { PRODUCT_ID: ID, NAME, QUANTITY, DATE_EXPIRED, IS_DUE: false });
  if (QUANTITY < 0) trimBatches(office, tell, ID, STOCK);
}

/** Only writes it down. Devices sort the log by `ID`: log the earlier change first. */
export const logCount = (
  office: Office,
  { INVENTORY_ID, NAME, CATEGORY_NAME = "" }: Product,
  change: Omit<InventoryLogEntry, "ID" | "INVENTORY_ID" | "NAME" | "CATEGORY_NAME">,
) =>
  office.stockLog.put({ ID: office.db.next("stockLog"), INVENTORY_ID: INVENTORY_ID!, NAME, CATEGORY_NAME, ...change });

export const addBatch = (office: Office, batch: Omit<StockBatch, "ID">) =>
  office.stockBatches.put({ ID: office.db.next("stockBatch", FIRST_ID), ...batch });

/** The oldest stock leaves first, and that without a lifetime is older than any batch. */
export function trimBatches(office: Office, tell: Tell, product: number, left: number): void {
  const batches = office.stockBatches.filter(({ PRODUCT_ID }) => PRODUCT_ID === product);
  let gone = sum(batches, ({ QUANTITY }) => QUANTITY) - left;
  for (const batch of batches) {
    if (gone <= 0) return;
    const QUANTITY = Math.max(batch.QUANTITY - gone, 0);
    gone -= batch.QUANTITY;
    if (QUANTITY) office.stockBatches.put({ ...batch, QUANTITY });
    else office.stockBatches.remove(batch.ID);
    if (batch.IS_DUE) tell("STOCK_UPDATE", { ID: batch.ID, QUANTITY });
  }
}

/** The stock follows what the kitchen gets. Of a line that it had before, only the difference goes, or comes back. */
export function takeFromStock(office: Office, lines: OfficeLine[], tell: Tell): void {
  for (const { TYPE, OBJECT_ID, QUANTITY, SENT } of lines) {
    const product = office.products.get(Number(OBJECT_ID));
    const stock = product?.INVENTORY;
    const count = QUANTITY - (SENT?.QUANTITY ?? 0);
    if (TYPE !== "PRODUCT" || stock == null || !count || (count > 0 && stock <= 0)) continue; // there was none
    const left = count > 0 ? Math.max(stock - count, 0) : stock - count;
    setCount(office, tell, product!, left, STOCK_LOG_TYPES.SALE);
  }
}
