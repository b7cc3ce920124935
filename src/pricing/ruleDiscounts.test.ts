/*
 * Checks when an automatic discount is earned and what it is worth. The table gives
 * `getDiscountObject` one rule and one cart at a time. The last test sends several rules through
 * `attachBestRuleDiscount` and looks at the list it changes. Small builders supply a rule or a
 * line, and each case overrides what matters to it.
 */
import { RULE_DISCOUNT_TYPES, RULE_TRIGGER_SCOPES, type RuleDiscount } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { product } from "./fixtures";
import { fetchLineItem } from "./lines";
import { attachBestRuleDiscount, getDiscountObject } from "./ruleDiscounts";

const { FLAT, PERCENTAGE } = RULE_DISCOUNT_TYPES;
const { PRODUCT, CATEGORY, ORDER } = RULE_TRIGGER_SCOPES;
type Trigger = NonNullable<RuleDiscount["TRIGGER"]>;

/**
 * By default the trigger spans the whole order and asks for 0, so it holds even for an empty cart.
 */
const rule = (trigger: Partial<Trigger>, TYPE: number = FLAT, CONTENT = 250): RuleDiscount => ({
  ID: 5,
  NAME: "Happy hour",
  TYPE,
  CONTENT,
  TRIGGER: { ID: 6, SCOPE: ORDER, TRIGGER_TYPE: 0, TRIGGER_AMOUNT: 0, ...trigger },
});
const line = (AMOUNT: number, QUANTITY = 1, more: Partial<LineItem> = {}): LineItem => ({
  ...fetchLineItem({ product: product() }),
  AMOUNT,
  QUANTITY,
  ...more,
});
const ofNine = { SCOPE: PRODUCT, PRODUCTS: [9], TRIGGER_AMOUNT: 3 };
const ofOne = { SCOPE: CATEGORY, CATEGORIES: [1], TRIGGER_AMOUNT: 1 };

// One unit and two more make the 3 that `ofNine` asks for, though one `OBJECT_ID` is text; 1500 +
// 499 = 1999 falls a cent short of 2000.
test.each([
  ["enough items of a product", rule(ofNine), [line(1), line(1, 2, { OBJECT_ID: "9" })], 250],
  ["too few", rule(ofNine), [line(1), line(1), line(1, 5, { OBJECT_ID: 8 })], 0],
  ["too small an order", rule({ TRIGGER_TYPE: 1, TRIGGER_AMOUNT: 2000 }), [line(1500), line(499)], 0],
  ["a category, by the line's own product", rule(ofOne), [line(1, 1, { OBJECT_ID: 77 })], 250],
  ["a category, by the menu", rule(ofOne), [line(1, 1, { product: product([], { CATEGORY_ID: 0 }) })], 250],
  ["half of one unit of the cheapest line", rule({}, PERCENTAGE, 50), [line(900), line(700, 2)], 175],
  ["no line to take a percentage of", rule({}, PERCENTAGE, 50), [], 0],
  ["a flat one without a line", rule({}), [], 250],
])("%s", (_, rule, items, AMOUNT) => {
  expect(getDiscountObject(rule, items, [product()])).toEqual({ ID: 6, DISCOUNT_ID: 5, NAME: "Happy hour", AMOUNT });
});

test("the best rule wins, the first of equals; without one an earlier discount goes", () => {
  // The 900 would win if its trigger were on. The last two tie at 250, so rule 5 wins by coming
  // first.
  const rules = [
    { ...rule({ ENABLED: 0 }), CONTENT: 900 },
    { ...rule({}), TRIGGER: null },
    rule({}),
    { ...rule({}), ID: 7 },
  ];
  const discounts: TicketDiscount[] = [];
  attachBestRuleDiscount(rules, [line(500)], discounts, []);
  expect(discounts).toMatchObject([{ DISCOUNT_ID: 5, AMOUNT: 250, PERCENT_AMOUNT: null, IS_TRIGGER: true }]);
  attachBestRuleDiscount(rules.slice(0, 2), [line(500)], discounts, []);
  expect(discounts).toEqual([]);
});
