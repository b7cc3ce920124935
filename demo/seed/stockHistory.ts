// What the past sales took from the stock, as its logs tell it. Seed the tickets first. No count changes by it.
import { HOUR, type Time } from "@/records/common";
import { STOCK_LOG_TYPES } from "@/records/stock";
import { ingredientsOf, logIngredient } from "../office/ingredients";
import type { Office } from "../office/office";
import { logCount } from "../office/stock";
import { sum } from "../office/sum";
import { groupBy } from "../reports/group";
import { BAKED_AT, bakery, firstLoggedDay } from "./stock";

const CLOSED_AT = 18.5 * HOUR;

const dayOf = (time: Time): Time => new Date(time).setHours(0, 0, 0, 0);

/** The products that were sold on each day before that one. */
function soldByDay(office: Office, before: Time) {
  const lines = office.tickets.list().flatMap(({ ITEMS }) => ITEMS);
  const sold = lines.filter(({ TYPE, DATE_PAYED }) => TYPE === "PRODUCT" && DATE_PAYED && DATE_PAYED < before);
  sold.sort((a, b) => a.DATE_PAYED! - b.DATE_PAYED!);
  return groupBy(sold, ({ DATE_PAYED }) => dayOf(DATE_PAYED!));
}

/** The days before those of `seedStock`: the case is filled in the morning, and what is left at night is thrown away. */
export function seedPastCounts(office: Office): void {
  if (office.stockLog.list().length) return;
  const { RULE, SALE, EXPIRY } = STOCK_LOG_TYPES;
  office.db.change(() => {
    for (const [day, lines] of soldByDay(office, +firstLoggedDay())) {
      for (const [product] of bakery) {
        let STOCK = 0;
        const log = (TYPE: number, QUANTITY: number, DATE_CREATED: Time) => {
          STOCK += QUANTITY;
          logCount(office, product, { TYPE, QUANTITY, STOCK, DATE_CREATED, DATE_EXPIRED: null });
        };
        const own = lines.filter(({ OBJECT_ID }) => Number(OBJECT_ID) === product.ID);
        log(RULE, 6 * Math.ceil((sum(own, ({ QUANTITY }) => QUANTITY) + 1) / 6), day + BAKED_AT);
        for (const { QUANTITY, DATE_PAYED } of own) log(SALE, -QUANTITY, DATE_PAYED!);
        log(EXPIRY, -STOCK, day + CLOSED_AT);
      }
    }
  });
}

/** A day's use of an ingredient is one entry. It needs the recipes of `seedStock`. */
export function seedPastIngredients(office: Office): void {
  if (office.ingredientLog.list().length) return;
  office.db.change(() => {
    for (const [day, lines] of soldByDay(office, dayOf(Date.now()))) {
      const uses = lines.flatMap((line) => [...ingredientsOf(office.products.get(Number(line.OBJECT_ID))!, line)]);
      for (const [INGREDIENT_ID, own] of groupBy(uses, ([id]) => id)) {
        const STOCK_DELTA = -sum(own, ([, amount]) => amount);
        logIngredient(office, { INGREDIENT_ID, TYPE: "SALE", STOCK_DELTA, DATE_CREATED: day + CLOSED_AT });
      }
    }
  });
}
