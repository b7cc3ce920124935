/*
 * Checks which products `listDisabledProducts` keeps under each filter, and in what order.
 */
import { exampleProducts } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import { listDisabledProducts } from "./disabledLists";

const product = (NAME: string, more: Partial<Product>): Product => ({
  ...exampleProducts.latte,
  ENABLED: 0,
  NAME,
  ...more,
});

const products = [
  product("Apple", { KIOSK_ENABLED: 0 }),
  product("Bun", { KIOSK_ENABLED: undefined, CATEGORY_ID: 5 }),
  product("Cocoa", {}),
  product("Date", { ENABLED: 1, KIOSK_ENABLED: 0 }),
  product("Zest", { INVENTORY: -1, KIOSK_ENABLED: 0 }), // sold more often than it was there
];

// Without a filter the sort keys are "1zest", "2cocoa", "3apple" and "3bun": being sold out
// outweighs the kiosk, and the name decides last. Date is missing throughout because its `ENABLED`
// is 1.
test.each([
  [{}, ["Zest", "Cocoa", "Apple", "Bun"]],
  [{ showOption: 1 }, ["Zest"]],
  [{ showOption: 2 }, ["Cocoa"]],
  [{ showOption: 3 }, ["Zest", "Apple"]],
  [{ category: 5 }, ["Bun"]],
])("the disabled products under %j", (filter, expected) => {
  const listed = listDisabledProducts(products, { category: null, showOption: 0, ...filter });
  expect(listed.map(({ NAME }) => NAME)).toEqual(expected);
});
