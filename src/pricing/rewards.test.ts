import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleLine } from "@/records/examples/tickets";
import { REDEEM_RULE_TYPES, type RedeemRule } from "@/records/menu";
import type { TicketDiscount } from "@/records/tickets";
import { product } from "./fixtures";
import { fetchGiftCardLineItem, fetchLineItem, fetchTicketDiscount, fetchTipLineItem } from "./lines";
import {
  attachLoyaltyDiscount,
  getAdvancedLoyaltyDiscount,
  getRewardAmount,
  getRewardWithTax,
  hasRuleToRedeem,
  removeLoyaltyDiscount,
  renewRewards,
} from "./rewards";

const { PRODUCT, CATEGORY, ALL_PRODUCTS } = REDEEM_RULE_TYPES;
const rule = (more: Partial<RedeemRule>): RedeemRule => ({
  ID: 1,
  NAME: "Reward",
  TYPE: ALL_PRODUCTS,
  IS_PERCENT: 1,
  AMOUNT: 10,
  MAX_VALUE: null,
  POINT_AMOUNT: 50,
  ...more,
});

test.each([
  [{ AMOUNT: 10, MAX_VALUE: 300 }, 5000, 300],
  [{ AMOUNT: 10, MAX_VALUE: 300 }, 2000, 200],
  [{ AMOUNT: 15, MAX_VALUE: 0 }, 333, 50],
  [{ AMOUNT: 500, IS_PERCENT: 0 as const }, 350, 350],
])("%j of %i is %i", (more, base, reward) => {
  expect(getRewardAmount(rule(more), base)).toBe(reward);
  const ticket = rule({ ...more, TYPE: REDEEM_RULE_TYPES.TICKET });
  const lines = [exampleLine(), fetchGiftCardLineItem({ price: 5000 }), fetchTipLineItem(200)];
  lines[0]!.AMOUNT = base;
  expect(getAdvancedLoyaltyDiscount(ticket, lines, [], {})).toEqual({ ITEM: null, AMOUNT: reward });
});

test("a reward on a product comes off one unit of the line where it takes most", () => {
  const buns = { ...fetchLineItem({ product: product(), quantity: 2 }), AMOUNT: 900 };
  const cake = { ...fetchLineItem({ product: product([], { ID: 8 }) }), AMOUNT: 500, OBJECT_ID: "8" };
  const best = (more: Partial<RedeemRule>, items = [buns, cake, { ...cake }]) =>
    getAdvancedLoyaltyDiscount(rule(more), items, [product(), product([], { ID: 8, CATEGORY_ID: 2 })], {});
  const onCake = { ITEM: cake, AMOUNT: 50 };
  expect(best({})).toEqual(onCake);
  expect(best({}).ITEM).toBe(cake); // the first of two equals
  expect(best({ TYPE: PRODUCT, PRODUCTS: [{ PRODUCT_ID: 8 }, { PRODUCT_ID: 9 }] })).toEqual(onCake);
  expect(best({ TYPE: CATEGORY, CATEGORIES: [{ CATEGORY_ID: 1 }] })).toEqual({ ITEM: buns, AMOUNT: 45 });
  expect(best({ TYPE: CATEGORY, CATEGORIES: [{ CATEGORY_ID: 1 }] }, [{ ...buns, OBJECT_ID: 77 }]).ITEM).toBeNull();
});

test("rewards are attached even when they are worth nothing, and removed by their rule", () => {
  const discounts: TicketDiscount[] = [fetchTicketDiscount({ discount: { ID: 1, TYPE: 0, CONTENT: 5 } })];
  attachLoyaltyDiscount(rule({}), [], discounts, [], {});
  attachLoyaltyDiscount(rule({ ID: 2 }), [], discounts, [], {});
  expect(discounts).toMatchObject([{}, { REDEEM_RULE_ID: 1, AMOUNT: 0 }, { REDEEM_RULE_ID: 2 }]);
  discounts[1]!.DATE_PAYED = 1;
  removeLoyaltyDiscount(1, [], discounts);
  removeLoyaltyDiscount(2, [], discounts);
  expect(discounts).toMatchObject([{ DISCOUNT_ID: 1 }, { REDEEM_RULE_ID: 1, DATE_PAYED: 1 }]);
});

const { fiveOff } = exampleRedeemRules;

test("what is added to a paid order doesn't change the reward that has paid for it", () => {
  const paid = { DATE_PAYED: 1 };
  const items = [
    { ...exampleLine(), ...paid },
    { ...exampleLine(), ID: 2 },
  ];
  const reward = { ...fetchTicketDiscount({ redeemRule: fiveOff }), AMOUNT: 100, ...paid };
  expect(renewRewards({ items, discounts: [reward] }, [fiveOff], [], {}).discounts).toEqual([reward]);
});

test("a reward on a product is worth what a unit costs with its tax", () => {
  const lattes = { ...exampleLine(), QUANTITY: 2, AMOUNT: 800, AMOUNT_TAX: 80, TOTAL: 880 };
  expect(getRewardWithTax({ ...fiveOff, TYPE: REDEEM_RULE_TYPES.ALL_PRODUCTS }, [lattes], [], {})).toEqual({
    ITEM: lattes,
    AMOUNT: 440,
  });
});

test.each([
  [fiveOff, 99, exampleLine(), false],
  [fiveOff, 100, exampleLine(), true],
  [fiveOff, 100, fetchGiftCardLineItem({ price: 5000 }), false], // worth nothing
  [{ ...fiveOff, TYPE: 9 }, 100, exampleLine(), false],
])("case %#: points buy a reward that is worth something", (rule, points, line, isOffered) => {
  expect(hasRuleToRedeem([rule], [line], [], {}, points)).toBe(isOffered);
});
