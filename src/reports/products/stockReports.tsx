// What went into the stock and out of it: of ingredients, and of counted products.
import type { IngredientSales, InventorySales } from "@/records/reports";
import { sum } from "@/values/sum";
import { bold, money, plain, quantity, secondary } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

/**
 * One row per ingredient, in the order of the reply, without a total row of its own.
 */
export const IngredientSalesReport = (page: PageProps) => (
  <ReportPage<IngredientSales[]>
    {...page}
    title="Ingredient Sales"
    url="report/ingredientsales"
    formatData={(ingredients) => ingredients.map(ingredientRow)}
    formatColumns={() => [
      plain("Modifier Name", "name", 200),
      plain("Ingredient SKU", "sku"),
      money("Unit Cost", "cost"),
      quantity("Sold Amount", "soldAmount"),
      money("Total Cost", "totalCost"),
    ]}
  />
);

function ingredientRow({ NAME, SKU, COST, LOGS }: IngredientSales) {
  // Only the negative deltas count as sold, turned positive: deltas of -3, 10 and -2 give 5. An
  // ingredient without logs gives 0.
  const soldAmount = addedAndRemoved((LOGS ?? []).map(({ STOCK_DELTA }) => STOCK_DELTA)).removed;
  // A missing COST would make the product NaN, which the `|| 0` turns into 0.
  return { name: NAME, sku: SKU || "-", cost: COST, soldAmount, totalCost: soldAmount * COST || 0, ...secondary };
}

export const InventoryReport = (page: PageProps) => (
  <ReportPage<InventorySales[]>
    {...page}
    title="Inventory Sales"
    url="report/inventorysales"
    formatData={(products) => [...products].sort(mostChangesFirst).flatMap(productRows)}
    formatColumns={() => [
      plain("Modifier Name", "name", 200),
      quantity("Amount Added", "added"),
      quantity("Amount Removed", "removed"),
    ]}
  />
);

/**
 * Counts log entries, not amounts, so a product with many small changes comes before one with a
 * single large one.
 */
const mostChangesFirst = (a: InventorySales, b: InventorySales) => (b.LOGS?.length ?? 0) - (a.LOGS?.length ?? 0);

/** By their codes. */
const CHANGES = ["Rule Change", "Manual Change", "Button Change", "Product Expire", "Product Sold"];

function productRows({ PRODUCT_NAME, LOGS }: InventorySales) {
  // Without an argument it covers all logs of the product. Missing logs end as an empty list, so
  // both figures are still worked out.
  const figures = (logs = LOGS) => addedAndRemoved((logs ?? []).map(({ QUANTITY }) => QUANTITY));
  // A change's TYPE is the position of its name in CHANGES, so reordering that list would mislabel
  // the rows. A change with another TYPE counts in the bold row alone.
  return [
    { name: PRODUCT_NAME, ...figures(), ...bold },
    ...CHANGES.map((name, code) => ({ name, ...figures(LOGS?.filter(({ TYPE }) => TYPE === code)), ...secondary })),
  ];
}

/**
 * Both figures come out positive, and a change of 0 falls in neither: 4, -1, 0 and -2 give 4 added
 * and 3 removed.
 */
const addedAndRemoved = (changes: number[]) => ({
  added: sum(changes.filter((change) => change > 0)),
  removed: sum(changes.filter((change) => change < 0).map(Math.abs)),
});
