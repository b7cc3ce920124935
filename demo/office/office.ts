// Everything that the café's back office remembers. A family keeps its tables, its rules and its share of what devices
// load in a file of its own.

import { accessTables } from "./access";
import { bankTables } from "./banks";
import { billingTables } from "./billing";
import { cashTables } from "./cash";
import { checklistTables } from "./checklists";
import { checkTables } from "./checks";
import { customerCache, customerTables } from "./customers";
import type { Database } from "./database";
import { deliveryCache, deliveryTables } from "./delivery";
import { displayTables } from "./displays";
import { giftCardTables } from "./giftCards";
import { ingredientCache, ingredientTables } from "./ingredients";
import { legacyOrderCache, legacyOrderTables } from "./legacyOrders";
import { menuCache, menuTables } from "./menu";
import { messageTables } from "./messages";
import { offlineTables } from "./offlineSales";
import { pairingTables } from "./pairing";
import { printingCache, printingTables } from "./printing";
import { promotionTables } from "./promotions";
import { readerTables } from "./readers";
import { readerTipTables } from "./readerTips";
import { settingsTables } from "./settings";
import { staffCache, staffTables } from "./staff";
import { stockCache, stockTables } from "./stock";
import { ticketTables } from "./tickets";

/**
 * Each family returns an object keyed by table name, and the spreads merge them into one flat
 * office. Names therefore have to be unique across families: where two share a key, the later
 * spread silently replaces the earlier table. All are opened on the same `db`, which stays
 * reachable as `office.db` because the families draw new numbers from it with `next`. Reports and
 * pictures are opened here directly, and pictures have text for an `ID`.
 */
export const openOffice = (db: Database) => ({
  db,
  ...accessTables(db),
  ...billingTables(db),
  ...bankTables(db),
  ...cashTables(db),
  ...checklistTables(db),
  ...checkTables(db),
  ...customerTables(db),
  ...displayTables(db),
  ...giftCardTables(db),
  ...ingredientTables(db),
  ...legacyOrderTables(db),
  ...deliveryTables(db),
  ...menuTables(db),
  ...messageTables(db),
  ...offlineTables(db),
  ...pairingTables(db),
  ...printingTables(db),
  ...promotionTables(db),
  ...readerTables(db),
  ...readerTipTables(db),
  ...settingsTables(db),
  ...staffTables(db),
  ...stockTables(db),
  ...ticketTables(db),
  reports: db.table<{ ID: number; REPORT: Record<string, unknown> }>("reports", []),
  pictures: db.table<{ ID: string; TYPE: string; CONTENT: string }>("pictures", []),
});

/**
 * Derived from the value, so a table added to a family is typed here without another edit. The
 * families import this type while this module imports their functions. Their `import type` is
 * erased when the code is built, so that circle doesn't exist at run time; importing a value from
 * here would close it.
 */
export type Office = ReturnType<typeof openOffice>;

/** The families' shares of what a device loads of its location. */
export const caches = [
  customerCache,
  deliveryCache,
  ingredientCache,
  legacyOrderCache,
  menuCache,
  printingCache,
  staffCache,
  stockCache,
];
