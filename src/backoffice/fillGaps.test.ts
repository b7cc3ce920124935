import { fillGaps } from "./fillGaps";

test("null becomes an empty list or a name to read, but not where it says something", () => {
  const latte = { SEQ: 1, NAME: null, TAX_RATES: null, CUSTOMIZATIONS: [{ ID: 2, OPTIONS: null }], AVAILABILITY: null };
  const discount = { DISCOUNT_ID: 3, NAME: null };
  expect(fillGaps({ products: [latte], ticket: { ITEMS: null, DISCOUNTS: [discount] } })).toEqual({
    products: [{ ...latte, NAME: "Unnamed", TAX_RATES: [], CUSTOMIZATIONS: [{ ID: 2, OPTIONS: [] }] }],
    ticket: { ITEMS: null, DISCOUNTS: [discount] },
  });
});
