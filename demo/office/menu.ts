// What the café sells, and the pages on which its registers show it.

import type { Time } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleAutoGratuityRule } from "@/records/examples/offers";
import { exampleTaxes } from "@/records/examples/products";
import type { Dashboard, DashboardProduct, Product } from "@/records/menu";
import { type Call, Refusal } from "../call";
import { exampleSecondLocation } from "../seed/accounts";
import type { Database } from "./database";
import { type Located, listOwn } from "./located";
import type { Office } from "./office";

/** A product's category up to the time at which it was moved to another one. */
interface Move extends Pick<Product, "CATEGORY_ID"> {
  ID: number;
  PRODUCT_ID: number;
  /**
   * The last moment at which the old category counts, since `categoryAt` compares with `>=`. With
   * a move at 100, a sale at 100 gets this row's category, and one at 101 falls through to the
   * product's present one. The first match wins, so a product's moves have to be found oldest
   * first.
   */
  DATE_MOVED: Time;
}

/**
 * A dashboard and its row in `placements` share an `ID`, which is the only link between them. The
 * seeded dashboards get the first location's `LOCATION_ID`, because `listOwn` goes by it.
 */
export const menuTables = (db: Database) => ({
  products: db.table<Product>("products", exampleMenu.products),
  moves: db.table<Move>("moves", []),
  dashboards: db.table<Located<Dashboard>>(
    "dashboards",
    exampleMenu.dashboard.data.map((dashboard) => ({ ...dashboard, LOCATION_ID: exampleLocation.ID })),
  ),
  placements: db.table<{ ID: number; PRODUCTS: DashboardProduct[] }>(
    "placements",
    exampleMenu.dashboard.data.map(({ ID }) => ({
      ID,
      PRODUCTS: exampleMenu.dashboard.products.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === ID),
    })),
  ),
});

/**
 * Products and promotions are read from their tables at each call, so changes show at the next
 * load. The gratuity rule's `ENABLED` is a number: 1 at the second location, 0 elsewhere.
 */
export const menuCache = (call: Call) => ({
  products: call.office.products.list(),
  categories: exampleMenu.categories,
  taxRates: Object.values(exampleTaxes),
  discounts: exampleMenu.discounts,
  ruleDiscounts: exampleMenu.ruleDiscounts,
  promotions: call.office.promotions.list(),
  autoGratuityRules: [{ ...exampleAutoGratuityRule, ENABLED: Number(call.location.ID === exampleSecondLocation.ID) }],
  otherPayments: exampleMenu.otherPayments,
  orderTypes: exampleMenu.orderTypes,
  serviceFees: exampleMenu.serviceFees,
  dashboard: dashboardsOf(call),
});

function dashboardsOf(call: Call) {
  const data = listOwn(call, call.office.dashboards);
  // A dashboard without a row in `placements` is still listed, and adds no products.
  return { data, products: data.flatMap(({ ID }) => call.office.placements.get(ID)?.PRODUCTS ?? []) };
}

/** What was sold stays in the category in which it was sold. */
export const categoryAt = ({ products, moves }: Office, product: number, time: Time) =>
  (moves.find(({ PRODUCT_ID, DATE_MOVED }) => PRODUCT_ID === product && DATE_MOVED >= time) ?? products.get(product))
    ?.CATEGORY_ID;

/**
 * Takes the `ID` as a number or as text, so 12 and "12" find the same product. It refuses instead
 * of returning undefined, so callers can use the result unchecked.
 */
export function findProduct(office: Office, id: unknown) {
  const product = office.products.get(Number(id));
  if (!product) throw new Refusal("PRODUCT_INVALID", `No such product: ${id}`);
  return product;
}
