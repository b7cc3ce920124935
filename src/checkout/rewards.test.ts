import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleLine } from "@/records/examples/tickets";
import { REDEEM_RULE_TYPES } from "@/records/menu";
import { getAdvancedLoyaltyDiscount, hasRuleToRedeem } from "./rewards";

const { fiveOff } = exampleRedeemRules;
const onOne = { ...fiveOff, TYPE: REDEEM_RULE_TYPES.ALL_PRODUCTS };

test("a reward on a product is worth what a unit costs with its tax", () => {
  const lattes = { ...exampleLine(), QUANTITY: 2, AMOUNT: 800, AMOUNT_TAX: 80, TOTAL: 880 };
  expect(getAdvancedLoyaltyDiscount(onOne, [lattes], [], 880)).toEqual({ ITEM: lattes, AMOUNT: 440 });
});

test.each([
  [fiveOff, 99, 880, false],
  [fiveOff, 100, 880, true],
  [fiveOff, 100, 0, false], // worth nothing
  [{ ...fiveOff, TYPE: 9 }, 100, 880, false],
])("case %#: points buy a reward that is worth something", (rule, points, subtotal, isOffered) => {
  expect(hasRuleToRedeem([rule], [], [], subtotal, points)).toBe(isOffered);
});
