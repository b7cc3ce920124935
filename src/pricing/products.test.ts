/*
 * Follows a product from its default selections to the price shown for it, and to the least price
 * it can be sold at. The groups below are shared between tests, with option IDs built from the
 * group's ID, so 21 is the second option of group 2.
 */
import { CUSTOMIZATION_TYPES, type Product } from "@/records/menu";
import { group, product } from "./fixtures";
import { fetchDefaultProductSelections, fetchMinimumProductPrice, fetchProductAmount } from "./products";

const { SINGLE_SELECT, MULTI_SELECT, MULTI_SELECT_FIXED, VARIANT } = CUSTOMIZATION_TYPES;
const included = { ID: 1, NAME: "Tax", RATE: 7.5, IS_INCLUSIVE: 1, IS_DEFAULT: 0 } as const;
const sizes = group(1, VARIANT, [400, { PRICE: 600, MODIFIER: 1.5 }], { DEFAULT_OPTION: 11 });
const milk = group(2, SINGLE_SELECT, [0, 100], { DEFAULT_OPTION: 21 });

test("default selections take the named options, and a variant scales them wherever it stands", () => {
  const defaults = (sold: Product) => fetchDefaultProductSelections(sold).map((s) => [s.OPTION_ID, s.AMOUNT]);
  expect(defaults(product())).toEqual([]);
  // Milk is listed first but priced second: its 100 becomes 150 only because the variant with 1.5
  // is already among the selections.
  expect(defaults(product([milk, sizes]))).toEqual([
    [11, 600],
    [21, 150],
  ]);
  // A group that the product names ignores its own default, even when the name leads nowhere.
  const DEFAULTS = [
    { CUSTOMIZATION_ID: 1, OPTION_ID: 10 },
    { CUSTOMIZATION_ID: 2, OPTION_ID: 99 },
  ];
  expect(defaults(product([milk, sizes], { DEFAULTS }))).toEqual([[10, 400]]);
});

test("a product's amount", () => {
  const whole = product([milk, sizes]);
  const chosen = fetchDefaultProductSelections(whole);
  const fixed = product([group(3, MULTI_SELECT_FIXED, [150, 150])], {
    DEFAULTS: [
      { CUSTOMIZATION_ID: 3, OPTION_ID: 30 },
      { CUSTOMIZATION_ID: 3, OPTION_ID: 31 },
    ],
  });
  expect(fetchProductAmount(product([], { PRICE: 1075, TAX_RATES: [included] }), [])).toBe(1000);
  expect(fetchProductAmount(whole, [])).toBe(400); // its cheapest variant
  // A cheapest variant of 0 falls back to the product's own 500.
  expect(fetchProductAmount(product([group(1, VARIANT, [0, 600])]), [])).toBe(500);
  // Milk's 150 already includes the 1.5, and is multiplied again to 225.
  expect(fetchProductAmount(whole, chosen)).toBe(600 + 225);
  expect(fetchProductAmount(whole, chosen, 2)).toBe(1650);
  expect(fetchProductAmount(whole, chosen, 0)).toBe(0);
  // Both selections lack an `ID` and so count as one fixed group: 500 + 150, not 500 + 300.
  expect(fetchProductAmount(fixed, fetchDefaultProductSelections(fixed))).toBe(650);
});

// Prices start from the product's 500 unless a variant replaces it. Two needed options add the
// cheapest two, 100 + 200; a pick beyond the list adds 0. In the last case group 2 settles on
// option 21 for 100, which lets group 3 add 30, while group 4 waits for option 20 and drops out.
test.each([
  ["nothing that is optional", product([group(2, MULTI_SELECT, [100])]), 500],
  ["the cheapest option of a required group", product([group(2, SINGLE_SELECT, [200, 100], { REQUIRED: 1 })]), 600],
  ["as many as it needs", product([group(2, MULTI_SELECT, [100, 300, 200], { MIN_SELECTIONS: 2 })]), 800],
  ["no more than there are", product([group(2, MULTI_SELECT, [100], { MIN_SELECTIONS: 3 })]), 600],
  ["the cheapest variant", product([sizes]), 400],
  [
    "a group that depends on an option, only with it",
    product([
      group(2, SINGLE_SELECT, [200, 100], { REQUIRED: 1 }),
      group(3, SINGLE_SELECT, [30], { REQUIRED: 1, DEPENDENCIES: [{ OPTION_ID: 21 }, { OPTION_ID: 99 }] }),
      group(4, SINGLE_SELECT, [7], { REQUIRED: 1, DEPENDENCIES: [{ OPTION_ID: 20 }] }),
    ]),
    630,
  ],
])("the least price counts %s", (_, sold, price) => expect(fetchMinimumProductPrice(sold)).toBe(price));
