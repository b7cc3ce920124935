// What the stock's logs hold of a range. Both locations draw on the same stock.
import type { IngredientSales, InventorySales } from "@/records/reports";
import { displaySizeOf } from "../office/ingredients";
import { groupBy, groupsOf } from "./group";
import { covers, type Scope } from "./scope";

export function ingredientSales(scope: Scope): IngredientSales[] {
  const { ingredients, ingredientLog } = scope.office;
  const changes = ingredientLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  const logs = groupBy(changes, ({ INGREDIENT_ID }) => INGREDIENT_ID);
  return ingredients
    .filter(({ ID }) => logs.has(ID))
    .map((ingredient) => ({
      NAME: ingredient.NAME,
      SKU: ingredient.SKU,
      COST: ingredient.COST_PER_UNIT,
      LOGS: logs.get(ingredient.ID)!.map(({ STOCK_DELTA, ...log }) => {
        return { ...log, STOCK_DELTA: STOCK_DELTA / displaySizeOf(ingredient) };
      }),
    }));
}

export function inventorySales(scope: Scope): InventorySales[] {
  const changes = scope.office.stockLog.filter(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  return groupsOf(changes, ({ INVENTORY_ID }) => INVENTORY_ID).map((LOGS) => ({
    PRODUCT_NAME: LOGS.at(-1)!.NAME,
    LOGS,
  }));
}
