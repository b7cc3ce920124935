/*
 * Pins what the builders of lines, selections and discounts fill in, before anything has priced a
 * cart. The fixtures supply a product at 500 cents and modifier groups. Expected objects are
 * mostly matched in part, so a field that no test names can change unnoticed.
 */
import { group, product } from "./fixtures";
import {
  fetchGiftCardLineItem,
  fetchLineItem,
  fetchLineItemDiscount,
  fetchLineItemSelection,
  fetchTicketDiscount,
  fetchTipLineItem,
} from "./lines";

/**
 * One added and one included rate, because a selection tells them apart: `AMOUNT_ADJUSTED` starts
 * as null for the added tax and as 0 for the included one.
 */
const rates = [
  { ID: 1, NAME: "Sales", RATE: 8.25, IS_INCLUSIVE: 0, IS_DEFAULT: 1 },
  { ID: 2, NAME: "City", RATE: 7, IS_INCLUSIVE: 1, IS_DEFAULT: 0 },
] as const;

test("a product without a variant carries its price in a selection, with its taxes", () => {
  const latte = product([], { LOGO: "latte.png", LOGO_LOW: "" });
  // Frozen, so that pushing the "Price" selection onto the caller's list would throw; the builder
  // has to make a new list.
  const selections = Object.freeze([]) as never;
  const line = fetchLineItem({ product: latte, rates: [...rates], selections, quantity: 2, notes: "hot", TYPE: "X" });
  // The extra `TYPE` is laid over "PRODUCT", and `TOTAL` stays 0 although the selection holds 500,
  // since the builder adds nothing up.
  expect(line).toMatchObject({ NAME: "Latte", OBJECT_ID: 9, LOGO: "latte.png", QUANTITY: 2, TOTAL: 0, TYPE: "X" });
  expect(line.SELECTIONS).toMatchObject([
    {
      MODIFIER_NAME: "Price",
      MODIFIER_TYPE: 6,
      SEQ: 127,
      AMOUNT: 500,
      TAX_RATES: [
        { TAX_ID: 1, AMOUNT_TAX: 8.25, AMOUNT_ADJUSTED: null },
        { TAX_ID: 2, AMOUNT_TAX: 7, AMOUNT_ADJUSTED: 0 },
      ],
    },
  ]);
  expect(line.product).toBe(latte);
  expect(fetchLineItem({ product: latte, excludeProduct: true })).not.toHaveProperty("product");
});

test("a variant sets the line's price and scales the options", () => {
  const option = { ID: 1, NAME: "Large", PRICE: 600 };
  const large = (MODIFIER?: number) =>
    fetchLineItemSelection({ modifier: group(1, 5, []), option: { ...option, MODIFIER } });
  const amount = (MODIFIER: number | undefined, quantity: number, type = 2) =>
    fetchLineItemSelection({
      selections: [large(MODIFIER)],
      modifier: group(2, type, []),
      option: { ...option, PRICE: 199 },
      quantity,
    }).AMOUNT;
  // The variant already carries the base price, so no "Price" selection joins it.
  expect(fetchLineItem({ product: product(), selections: [large()] }).SELECTIONS).toEqual([large()]);
  // 199 * 1.25 is 248.75, rounded to 249 for one option and only then doubled to 498. A multiplier
  // of 0 or none counts as 1.
  expect([amount(1.25, 1), amount(1.25, 2), amount(0, 1), amount(undefined, 1)]).toEqual([249, 498, 199, 199]);
  expect(amount(1.25, 1, 42)).toBe(199); // a weight
});

test("a gift card and a tip", () => {
  // Unlike a product's line, this one has its amount and total from the start.
  expect(fetchGiftCardLineItem({ price: 2500 })).toMatchObject({
    TYPE: "GIFT_CARD",
    QUANTITY: 1,
    AMOUNT: 2500,
    TOTAL: 2500,
    LOGO: "appicon.png",
    NOTES: "",
  });
  expect(fetchTipLineItem(250)).toMatchObject({ NAME: "Tip", TYPE: "TIP", AMOUNT: 250, TOTAL: 250, QUANTITY: 1 });
  expect(fetchTipLineItem(250).ID).not.toBe(fetchTipLineItem(250).ID);
});

const reward = { ID: 4, NAME: "Half off", IS_PERCENT: 1, AMOUNT: 50, MAX_VALUE: 300 } as const;
const promotion = (FLAT_FEE: number, PERCENTAGE: number) => ({
  promotion: { ID: 3, DISCOUNT: { FLAT_FEE, PERCENTAGE } },
});

// A promotion's flat fee wins over its percentage, which counts only when the fee is 0.
test.each([
  [{ discount: { ID: 2, TYPE: 0, CONTENT: 150 } }, { DISCOUNT_ID: 2, AMOUNT: 150, PERCENT_AMOUNT: null }],
  [{ discount: { ID: null, TYPE: "1", CONTENT: 10 } }, { DISCOUNT_ID: null, AMOUNT: 10, PERCENT_AMOUNT: 10 }],
  [promotion(200, 10), { PROMOTION_ID: 3, AMOUNT: 200, PERCENT_AMOUNT: null }],
  [promotion(0, 10), { PROMOTION_ID: 3, AMOUNT: 10, PERCENT_AMOUNT: 10 }],
])("a discount from %j", (source, expected) => {
  expect(fetchLineItemDiscount(source)).toMatchObject({ ...expected, IS_TICKET_DISCOUNT: false });
  expect(fetchTicketDiscount(source)).toMatchObject({ ...expected, IS_TICKET_DISCOUNT: true, AMOUNT_ADJUSTED: 0 });
});

test.each([
  [2, null],
  ["3", 10],
])("a product's discount (type %s) comes off a line, never off a ticket", (TYPE, PERCENT_AMOUNT) => {
  const discount = { ID: 2, TYPE, CONTENT: 10 };
  expect(fetchLineItemDiscount({ discount })).toMatchObject({ DISCOUNT_ID: 2, AMOUNT: 10, PERCENT_AMOUNT });
  // The ticket's discount keeps the id but is worth nothing.
  expect(fetchTicketDiscount({ discount })).toMatchObject({ DISCOUNT_ID: 2, AMOUNT: 0, PERCENT_AMOUNT: null });
});

test("a reward is a percentage of a line, and cents off a ticket", () => {
  const redeemed = { REDEEM_RULE_ID: 4, NAME: "Half off", MAX_VALUE: 300, AMOUNT: 50 };
  expect(fetchLineItemDiscount({ redeemRule: reward })).toMatchObject({ ...redeemed, PERCENT_AMOUNT: 50 });
  // The ticket builder ignores `IS_PERCENT`: its caller passes `AMOUNT` already worked out in
  // cents.
  expect(fetchTicketDiscount({ redeemRule: reward })).toMatchObject({ ...redeemed, PERCENT_AMOUNT: null });
});
