import { getRewardWithTax } from "@/pricing/rewards";
import type { Cents } from "@/records/common";
import type { Product, RedeemRule } from "@/records/menu";
import type { LineItem } from "@/records/tickets";

export { SIMPLE_REDEEM_AMOUNT } from "@/pricing/rewards";

/** A list of rewards shows them with tax; what is taken off in the end is worked out before tax. */
export const getAdvancedLoyaltyDiscount = getRewardWithTax;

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
