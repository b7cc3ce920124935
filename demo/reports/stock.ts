// What the stock's logs hold of a range. Both locations draw on the same stock.
import type { Cents } from "@/records/common";
import type { IngredientSales, InventorySales } from "@/records/reports";
import { displaySizeOf } from "../office/ingredients";
import { sum } from "../office/sum";
import { groupBy, groupsOf } from "./group";
import { covers, type Scope } from "./scope";

/**
 * The result keeps the order of the ingredients and leaves out those without a change in the
 * range.
 */
export function ingredientSales(scope: Scope): IngredientSales[] {
  const { ingredients, ingredientLog } = scope.office;
  const changes = ingredientLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  const logs = groupBy(changes, ({ INGREDIENT_ID }) => INGREDIENT_ID);
  return ingredients
    .filter(({ ID }) => logs.has(ID))
    .map((ingredient) => {
      // A log without a cost of its own takes the ingredient's present one. The default stands in
      // for undefined only, not for null.
      const LOGS = logs.get(ingredient.ID)!.map(({ STOCK_DELTA, UNIT_COST = ingredient.COST_PER_UNIT, ...log }) => {
        // Turns the change into display sizes: with a size of 1000, a change of -500 becomes -0.5.
        // The average below is weighted with these converted amounts.
        return { ...log, UNIT_COST, STOCK_DELTA: STOCK_DELTA / displaySizeOf(ingredient) };
      });
      return { NAME: ingredient.NAME, SKU: ingredient.SKU, COST: averageCost(LOGS), LOGS };
    });
}

/** Of one unit of what was used: a later price doesn't change it. */
function averageCost(logs: { STOCK_DELTA: number; UNIT_COST: Cents }[]): Cents {
  const used = logs.filter(({ STOCK_DELTA }) => STOCK_DELTA < 0);
  // Nothing was used, only added or left as it was, so the last log's cost stands in; this also
  // avoids dividing by zero.
  if (!used.length) return logs.at(-1)!.UNIT_COST;
  const total = sum(used, ({ STOCK_DELTA, UNIT_COST }) => STOCK_DELTA * UNIT_COST);
  // Both sums are negative, so the quotient is positive. Two units used at 3.00 and one at 6.00
  // give -1200 / -3 = 400 cents. It isn't rounded.
  return total / sum(used, ({ STOCK_DELTA }) => STOCK_DELTA);
}

export function inventorySales(scope: Scope): InventorySales[] {
  const changes = scope.office.stockLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  return groupsOf(changes, ({ INVENTORY_ID }) => INVENTORY_ID).map((LOGS) => ({
    PRODUCT_NAME: LOGS.at(-1)!.NAME,
    LOGS,
  }));
}
