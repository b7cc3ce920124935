import * as pricing from "@/pricing/rewards";
import type { Cents } from "@/records/common";
import type { Product, RedeemRule } from "@/records/menu";
import type { LineItem } from "@/records/tickets";

export { SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";

/**
 * What a reward is worth to the customer, and the line that it comes from. A list of rewards shows it with tax; what is
 * taken off in the end is worked out before tax.
 */
export function getAdvancedLoyaltyDiscount(
  rule: RedeemRule,
  items: LineItem[],
  products: Product[],
  subtotal: Cents,
): { ITEM: LineItem | null; AMOUNT: Cents } {
  const taxed = items.map((line) => ({ ...line, AMOUNT: line.TOTAL }));
  const { ITEM, AMOUNT } = pricing.getAdvancedLoyaltyDiscount(rule, taxed, products, subtotal);
  return { ITEM: items[taxed.indexOf(ITEM as LineItem)] ?? null, AMOUNT };
}

/** Whether so many points buy a reward that is worth something here. */
export const hasRuleToRedeem = (
  rules: RedeemRule[],
  items: LineItem[],
  products: Product[],
  subtotal: Cents,
  points: number,
): boolean =>
  rules.some(
    (rule) => !(rule.POINT_AMOUNT > points) && getAdvancedLoyaltyDiscount(rule, items, products, subtotal).AMOUNT > 0,
  );
