// What the stock's logs hold of a range. Both locations draw on the same stock.
import type { IngredientSales, InventorySales } from "@/records/reports";
import { groupBy, groupsOf } from "./group";
import { covers, type Scope } from "./scope";

export function ingredientSales(scope: Scope): IngredientSales[] {
  const { ingredients, ingredientLog } = scope.office;
  const changes = ingredientLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  const logs = groupBy(changes, ({ INGREDIENT_ID }) => INGREDIENT_ID);
  return ingredients
    .filter(({ ID }) => logs.has(ID))
    .map(({ ID, NAME, SKU, COST_PER_UNIT }) => ({ NAME, SKU, COST: COST_PER_UNIT, LOGS: logs.get(ID) }));
}

export function inventorySales(scope: Scope): InventorySales[] {
  const changes = scope.office.stockLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  return groupsOf(changes, ({ INVENTORY_ID }) => INVENTORY_ID).map((LOGS) => ({
    PRODUCT_NAME: LOGS.at(-1)!.NAME,
    LOGS,
  }));
}
