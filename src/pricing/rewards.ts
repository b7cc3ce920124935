import type { Cents, Time } from "@/records/common";
import { type Product, REDEEM_RULE_TYPES, type RedeemRule } from "@/records/menu";
import type { LocationSettings } from "@/records/settings";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { getDiscounted, updateCartItem } from "./cart";
import { fetchTicketDiscount } from "./lines";
import { findCategories, productIdOf } from "./menuProducts";
import { removeOpenDiscounts } from "./removeOpenDiscounts";
import { quantityOf } from "./rollUp";
import { getTicketTotalWithoutTax } from "./totals";

/** The points that one free item costs where no rules say otherwise. */
export const SIMPLE_REDEEM_AMOUNT = 100;

/** What a reward takes off an amount. */
export function getRewardAmount(rule: Pick<RedeemRule, "IS_PERCENT" | "AMOUNT" | "MAX_VALUE">, base: Cents): Cents {
  if (!rule.IS_PERCENT) return Math.min(rule.AMOUNT, base);
  return roundCents(Math.min((base * rule.AMOUNT) / 100, rule.MAX_VALUE || Number.POSITIVE_INFINITY));
}

/**
 * What a reward is worth on a ticket, and the line that it comes from: one unit of the line where it takes off most.
 * A reward on the whole ticket has no line, and counts those that a discount would come off.
 */
export function getAdvancedLoyaltyDiscount(
  rule: RedeemRule,
  items: LineItem[],
  products: Product[],
  settings: LocationSettings,
): { ITEM: LineItem | null; AMOUNT: Cents } {
  if (rule.TYPE === REDEEM_RULE_TYPES.TICKET) {
    return { ITEM: null, AMOUNT: getRewardAmount(rule, getTicketTotalWithoutTax(getDiscounted(items, settings))) };
  }
  const isCovered = findCovered(rule, products);
  let best: { ITEM: LineItem | null; AMOUNT: Cents } = { ITEM: null, AMOUNT: 0 };
  for (const ITEM of items) {
    if (ITEM.TYPE !== "PRODUCT" || !isCovered(ITEM)) continue;
    const AMOUNT = getRewardAmount(rule, ITEM.AMOUNT / quantityOf(ITEM));
    if (AMOUNT > best.AMOUNT) best = { ITEM, AMOUNT };
  }
  return best;
}

/** The same with tax: what the reward is worth to the customer. A list of rewards shows that, and a kiosk takes it off. */
export function getRewardWithTax(
  rule: RedeemRule,
  items: LineItem[],
  products: Product[],
  settings: LocationSettings,
): { ITEM: LineItem | null; AMOUNT: Cents } {
  const taxed = items.map((line) => ({ ...line, AMOUNT: line.TOTAL }));
  const { ITEM, AMOUNT } = getAdvancedLoyaltyDiscount(rule, taxed, products, settings);
  return { ITEM: items[taxed.indexOf(ITEM as LineItem)] ?? null, AMOUNT };
}

/** Whether so many points buy a reward that is worth something here. */
export const hasRuleToRedeem = (
  rules: RedeemRule[],
  items: LineItem[],
  products: Product[],
  settings: LocationSettings,
  points: number,
): boolean =>
  rules.some((rule) => !(rule.POINT_AMOUNT > points) && getRewardWithTax(rule, items, products, settings).AMOUNT > 0);

/** What a reward pays of a kiosk's order, in whole cents. */
export const getKioskReward = (rule: RedeemRule, { cart, products, settings }: KioskOrder): Cents =>
  roundCents(getRewardWithTax(rule, cart, products, settings).AMOUNT);

interface KioskOrder {
  cart: LineItem[];
  products: Product[];
  settings: LocationSettings;
}

type Cart = ReturnType<typeof updateCartItem>;

/**
 * Gives a cart's rewards what they are worth on its lines by now. One that is worth nothing any more goes, and costs no
 * points.
 */
export function renewRewards(cart: Cart, rules: RedeemRule[], products: Product[], settings: LocationSettings): Cart {
  const ruleOf = ({ REDEEM_RULE_ID, DATE_PAYED }: TicketDiscount) =>
    DATE_PAYED ? undefined : rules.find(({ ID }) => ID === REDEEM_RULE_ID);
  if (!cart.discounts.some(ruleOf)) return cart;
  const others = cart.discounts.filter((discount) => !ruleOf(discount));
  const { items } = updateCartItem({ items: cart.items, discounts: others, settings });
  const unpaid = items.filter((line) => !line.DATE_PAYED);
  const discounts = cart.discounts.flatMap((discount) => {
    const rule = ruleOf(discount);
    if (!rule) return discount;
    const { AMOUNT } = getAdvancedLoyaltyDiscount(rule, unpaid, products, settings);
    return AMOUNT > 0 ? { ...discount, AMOUNT } : [];
  });
  return updateCartItem({ items, discounts, settings });
}

/**
 * The unpaid lines for those who each pay for their own. The ticket takes a reward off its dearest line; here it is taken off
 * what it is for, and a free cookie is on nobody's bill.
 */
export function freeRewardedLine(cart: Cart, rules: RedeemRule[], products: Product[], settings: LocationSettings) {
  const isUnpaid = ({ DATE_PAYED }: { DATE_PAYED?: Time | null }) => !DATE_PAYED;
  const rule = rules.find(
    ({ ID, TYPE }) =>
      TYPE !== REDEEM_RULE_TYPES.TICKET && cart.discounts.filter(isUnpaid).some((each) => each.REDEEM_RULE_ID === ID),
  );
  if (!rule) return cart.items;
  const discounts = cart.discounts.filter(({ REDEEM_RULE_ID }) => REDEEM_RULE_ID !== rule.ID);
  const items = updateCartItem({ items: cart.items, discounts, settings }).items.filter(isUnpaid);
  const { ITEM, AMOUNT } = getAdvancedLoyaltyDiscount(rule, items, products, settings);
  return items.flatMap((line) => {
    const left = line.AMOUNT - AMOUNT;
    if (line !== ITEM) return line;
    return left > 0 ? { ...line, AMOUNT: left, TOTAL: roundCents((line.TOTAL * left) / line.AMOUNT) } : [];
  });
}

// These change the discount list in place; `updateCartItem` then spreads what is on it over the lines.

/** Adds the reward, also when it is worth nothing here. */
export function attachLoyaltyDiscount(
  rule: RedeemRule,
  items: LineItem[],
  discounts: TicketDiscount[],
  products: Product[],
  settings: LocationSettings,
): void {
  const { AMOUNT } = getAdvancedLoyaltyDiscount(rule, items, products, settings);
  discounts.push(fetchTicketDiscount({ redeemRule: { ...rule, AMOUNT } }));
}

export function removeLoyaltyDiscount(ruleId: number, _items: LineItem[], discounts: TicketDiscount[]): void {
  removeOpenDiscounts(discounts, (discount) => discount.REDEEM_RULE_ID === ruleId);
}

export function removeAllLoyaltyDiscounts(_items: LineItem[], discounts: TicketDiscount[]): void {
  removeOpenDiscounts(discounts, (discount) => discount.REDEEM_RULE_ID != null);
}

function findCovered(rule: RedeemRule, products: Product[]): (line: LineItem) => boolean {
  const { PRODUCT, CATEGORY, ALL_PRODUCTS } = REDEEM_RULE_TYPES;
  if (rule.TYPE === PRODUCT) {
    const covered = new Set(rule.PRODUCTS?.map((entry) => entry.PRODUCT_ID));
    return (line) => covered.has(productIdOf(line));
  }
  if (rule.TYPE === CATEGORY) {
    const covered = new Set<number | undefined>(rule.CATEGORIES?.map((entry) => entry.CATEGORY_ID));
    const categoryOf = findCategories(products);
    return (line) => covered.has(categoryOf(line));
  }
  return () => rule.TYPE === ALL_PRODUCTS;
}
