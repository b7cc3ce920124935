/*
 * Checks how a price splits into net amount and taxes, and how the taxes of several lines add up.
 */
import { calculatePrice, fetchLineItemTaxBreakdown } from "./priceCalculator";

const tax = (RATE: number, IS_INCLUSIVE: 0 | 1, ID = RATE) => ({
  ID,
  NAME: "Tax",
  RATE,
  IS_INCLUSIVE,
  IS_DEFAULT: 0 as const,
});

// In the third row the included 10% takes 1000 - 909 = 91 out of the price, and the added 5% is 50
// of the full 1000. The included tax is listed first, whatever the order of the rates.
test.each([
  [1075, [tax(7.5, 1)], [1000, 75, 1075], [75]],
  [1000, [tax(5.5, 0)], [1000, 55, 1055], [55]],
  [1000, [tax(5, 0), tax(10, 1)], [909, 141, 1050], [91, 50]],
  [1000, [tax(10, 1), tax(5, 1)], [861, 139, 1000], [91, 48]],
  [1000, undefined, [1000, 0, 1000], []],
])("%i under %j", (price, rates, [amount, sum, total], lines) => {
  const split = calculatePrice({ TAX_RATES: rates! }, price);
  expect(split).toMatchObject({ amount, tax: sum, total });
  expect(split.lines.map((line) => line.AMOUNT)).toEqual(lines);
});

test("the taxes of a ticket's lines, each once and by their ids", () => {
  const city = { TAX_ID: 15, AMOUNT: 30, TAX_RATE: tax(5, 0) };
  const sales = { TAX_ID: 2, AMOUNT: 8 };
  expect(fetchLineItemTaxBreakdown([{ TAX_RATES: [city, sales] }, {}, { TAX_RATES: [city] }])).toEqual([
    { TAX_ID: 2, AMOUNT: 8 },
    { TAX_ID: 15, AMOUNT: 60, RATE: 5, NAME: "Tax" },
  ]);
});
