import { updateCartItem } from "@/pricing/cart";
import { fetchLineItemDiscount } from "@/pricing/lines";
import { exampleProducts, exampleTaxes } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { autoSelect, buildLine, draftLine, draftProduct, fetchPrice, type LineDraft } from "./lineDraft";

const { latte, icedLatte, omelette, catering, mug, appleJuice } = exampleProducts;

/** As an earlier sale names an option. */
const preset = (product: Product, OPTION_ID: number): LineItemSelection => {
  const group = product.CUSTOMIZATIONS.find(({ OPTIONS }) => OPTIONS.some(({ ID }) => ID === OPTION_ID));
  return { OPTION_ID, MODIFIER_ID: group?.ID ?? null, QUANTITY: 1 } as LineItemSelection;
};

const draft = (product: Product, options: number[] = [], more: Partial<LineDraft> = {}): LineDraft => ({
  ...options.map((id) => preset(product, id)).reduce(autoSelect, draftProduct(product)),
  ...more,
});

const sell = (item: LineDraft): LineItem => updateCartItem({ items: [], cartItem: buildLine(item) }).items[0]!;

const discount = (TYPE: number, CONTENT: number) => fetchLineItemDiscount({ discount: { ID: null, TYPE, CONTENT } });
const taxIncluded: Product = { ...catering, TAX_RATES: [{ ...exampleTaxes.included, RATE: 10 }] };

const drafts: [string, LineDraft, price: number][] = [
  ["a large latte with oat milk", draft(latte, [10503, 2203]), 575 + 120],
  ["three with a dollar off each", draft(mug, [], { quantity: 3, productDiscounts: [discount(0, 100)] }), 4500],
  ["one at a tenth off", draft(mug, [], { productDiscounts: [discount(1, 10)] }), 1440],
  ["a typed price with its tax in it", draft(taxIncluded, [], { price: "$11.00", quantity: 2 }), 2000],
  ["several fillings for one price", draft(omelette, [5601, 5602]), 1095 + 250],
  ["a bottle with a tax in its price", draft(appleJuice, [], { notes: "cold" }), 374],
];

test.each(drafts)("%s: the button says what it costs, and an Update without changes keeps it", (_, item, price) => {
  expect(fetchPrice(item)).toBe(price);
  const line = sell(item);
  expect(line.AMOUNT).toBe(price);
  const again = draftLine(item.product, line);
  expect(fetchPrice(again)).toBe(price);
  expect(sell(again)).toEqual(line);
});

test.each(drafts)("%s: it can be sold on when the product has left the menu", (_, item) => {
  const { product: _copy, ...line } = sell(item); // the back office doesn't keep the copy
  const again = draftLine({ NAME: "Product Not Found", CUSTOMIZATIONS: [] }, line);
  expect(again.product.NAME).toBe("Product Not Found");
  expect(sell(again)).toEqual({ ...line, product: undefined });
  expect(sell({ ...again, quantity: 2 * line.QUANTITY }).TOTAL).toBe(2 * line.TOTAL);
});

test("while a size has to be chosen, the price is that of the other choices", () => {
  const unsized = {
    ...latte,
    CUSTOMIZATIONS: latte.CUSTOMIZATIONS.map((group) => ({ ...group, DEFAULT_OPTION: null })),
  };
  expect(fetchPrice(draft(unsized, [2203]))).toBe(80);
});

test("what depends on an option leaves the line with it, and comes back with it", () => {
  const withFoam = draft(icedLatte, [3301, 3403]);
  const names = (item: LineDraft) => buildLine(item).SELECTIONS.map(({ OPTION_NAME }) => OPTION_NAME);
  expect(names(withFoam)).toContain("Pistachio");
  const without = withFoam.customizations.filter(({ OPTION_ID }) => OPTION_ID !== 3301);
  expect(names({ ...withFoam, customizations: without })).not.toContain("Pistachio");
  expect(names(autoSelect({ ...withFoam, customizations: without }, preset(icedLatte, 3301)))).toContain("Pistachio");
});

test("a preset that is chosen already stays chosen", () => {
  const once = draft(latte, [2203, 2301]);
  expect([2203, 2301, 999999].map((id) => preset(latte, id)).reduce(autoSelect, once)).toBe(once);
});
