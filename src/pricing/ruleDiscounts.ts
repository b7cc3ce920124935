/*
 * Works out which automatic discount a cart earns and keeps it in the ticket's list. Each rule
 * passes through the same steps: pick the lines that its trigger counts, add up their units or
 * amounts, compare the sum with the threshold, then price the discount from those same lines. The
 * best result is turned into a ticket discount, whose `IS_TRIGGER` flag lets a later run find and
 * remove it.
 */
import type { Cents } from "@/records/common";
import { type Product, RULE_DISCOUNT_TYPES, RULE_TRIGGER_SCOPES, type RuleDiscount } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { sumOf } from "@/values/sum";
import { fetchTicketDiscount } from "./lines";
import { findCategories, productIdOf } from "./menuProducts";
import { removeOpenDiscounts } from "./removeOpenDiscounts";
import { quantityOf } from "./rollUp";

/**
 * Adds the automatic discount that takes off most, or, when the cart earns none, removes what an earlier cart earned.
 * The list changes in place. Callers run `removeAllRuleDiscounts` first: a ticket has one automatic discount at most.
 */
export function attachBestRuleDiscount(
  rules: RuleDiscount[] | null | undefined,
  items: LineItem[],
  discounts: TicketDiscount[],
  products: Product[] = [],
): void {
  const categoryOf = findCategories(products);
  let best: AppliedRule | null = null;
  for (const rule of rules ?? []) {
    // A trigger without `ENABLED` is on; `Number` lets 0 and "0" both switch it off.
    if (!rule.TRIGGER || Number(rule.TRIGGER.ENABLED ?? 1) === 0) continue;
    const applied = applyRule(rule, items, categoryOf);
    // Strictly more, starting from 0: a rule worth nothing is never attached, and of equal rules
    // the first in the list stays.
    if (applied.AMOUNT > (best?.AMOUNT ?? 0)) best = applied;
  }
  if (best) discounts.push(fetchTicketDiscount({ ruleDiscount: best }));
  else removeAllRuleDiscounts(discounts);
}

export function removeAllRuleDiscounts(discounts: TicketDiscount[]): void {
  removeOpenDiscounts(discounts, (discount) => Boolean(discount.IS_TRIGGER));
}

interface AppliedRule {
  /** The trigger's. */
  ID: number | undefined;
  /**
   * The rule's own, while `ID` above belongs to its trigger.
   */
  DISCOUNT_ID: number;
  NAME: string;
  AMOUNT: Cents;
}

/** What a rule takes off this cart; 0 while its trigger doesn't hold. */
export const getDiscountObject = (rule: RuleDiscount, items: LineItem[], products: Product[]): AppliedRule =>
  applyRule(rule, items, findCategories(products));

function applyRule(rule: RuleDiscount, items: LineItem[], categoryOf: ReturnType<typeof findCategories>): AppliedRule {
  const counted = items.filter((line) => isCounted(line, rule.TRIGGER, categoryOf));
  // `TRIGGER_TYPE` 0 or none compares units, any other compares money.
  const measure = rule.TRIGGER?.TRIGGER_TYPE ? "AMOUNT" : "QUANTITY";
  const reached = sumOf(counted, (line) => line[measure]);
  // Reaching the threshold exactly is enough. With a threshold of 0 an empty cart passes too, so a
  // flat rule then gives its full amount.
  const holds = rule.TRIGGER && reached >= rule.TRIGGER.TRIGGER_AMOUNT;
  return {
    ID: rule.TRIGGER?.ID,
    DISCOUNT_ID: rule.ID,
    NAME: rule.NAME,
    AMOUNT: holds ? Math.max(roundCents(worth(rule, counted)), 0) : 0,
  };
}

function isCounted(
  line: LineItem,
  trigger: RuleDiscount["TRIGGER"],
  categoryOf: ReturnType<typeof findCategories>,
): boolean {
  switch (trigger?.SCOPE) {
    case RULE_TRIGGER_SCOPES.PRODUCT:
      return Boolean(trigger.PRODUCTS?.includes(productIdOf(line)));
    case RULE_TRIGGER_SCOPES.CATEGORY: {
      // `||` and not `??`: a category of 0 on the line's product also falls back to the menu.
      const category = line.product?.CATEGORY_ID || categoryOf(line);
      return category !== undefined && Boolean(trigger.CATEGORIES?.includes(category));
    }
    default:
      return trigger?.SCOPE === RULE_TRIGGER_SCOPES.ORDER;
  }
}

/** A percentage is taken of one unit of the cheapest line. */
function worth({ TYPE, CONTENT }: RuleDiscount, counted: LineItem[]): number {
  if (TYPE === RULE_DISCOUNT_TYPES.FLAT) return CONTENT;
  // The empty case has to leave here, because `reduce` without a starting value throws on an empty
  // list.
  if (TYPE !== RULE_DISCOUNT_TYPES.PERCENTAGE || counted.length === 0) return 0;
  // Compares whole lines, not units; of equal lines the first stays.
  const cheapest = counted.reduce((least, line) => (line.AMOUNT < least.AMOUNT ? line : least));
  // A line of 700 for 2 units at 50 percent gives 700 / 2 * 50 / 100 = 175. Fractions of a cent
  // are left for `applyRule` to round.
  return ((cheapest.AMOUNT / quantityOf(cheapest)) * CONTENT) / 100;
}
