import { updateCartItem } from "./cart";
import { buildCustomItem, previewCustomItem, readCustomItem, startCustomItem } from "./customItem";
import { fetchTicketDiscount } from "./lines";

const tax = (IS_INCLUSIVE: 0 | 1) => [{ ID: 1, NAME: "Tax", RATE: 8.25, IS_INCLUSIVE, IS_DEFAULT: 1 as const }];
const typed = { name: "", price: "$4.00", quantity: "3", enableTax: true };

test("what is typed is shown and sold", () => {
  expect(previewCustomItem(typed, 8.25)).toEqual({ total: "12.00", tax: "0.99" });
  const item = readCustomItem(typed, 8.25);
  expect(item).toEqual({ name: "Custom Priced Item", price: 400, quantity: 3, tax: 99 });
  expect(buildCustomItem(item!, tax(0), null)).toMatchObject({
    TYPE: "CUSTOM_PRODUCT",
    OBJECT_ID: null,
    QUANTITY: 3,
    SELECTIONS: [{ AMOUNT: 400, TAX_RATES: [{ TAX_ID: 1 }] }],
  });
  const untaxed = readCustomItem({ ...typed, enableTax: false }, 8.25)!;
  expect(buildCustomItem(untaxed, tax(0), null).SELECTIONS[0]?.TAX_RATES).toEqual([]);
});

test.each(["0", "", "-2", "x"])("a quantity of '%s' is sold as one, and taxed", (quantity) => {
  expect(readCustomItem({ ...typed, quantity }, 8.25)).toMatchObject({ quantity: 1, tax: 33 });
});

test.each(["", ".", "$"])("'%s' is no price", (price) => expect(readCustomItem({ ...typed, price }, 8.25)).toBeNull());

test.each([0, 1] as const)("editing without a change keeps the price (tax included: %i)", (isInclusive) => {
  const cartItem = buildCustomItem(
    readCustomItem({ ...typed, price: "5", quantity: "2" }, 8.25)!,
    tax(isInclusive),
    null,
  );
  const discounts = [fetchTicketDiscount({ discount: { ID: null, TYPE: 1, CONTENT: 100 } })];
  const { items } = updateCartItem({ items: [], cartItem, discounts });
  const form = startCustomItem(items[0]!);
  expect(form).toMatchObject({ price: "5.00", quantity: "2", total: "10.00", enableTax: true });
  const again = buildCustomItem(readCustomItem(form, 8.25)!, tax(isInclusive), items[0]!);
  expect(updateCartItem({ items, cartItem: again, discounts }).items).toEqual(items);
});
