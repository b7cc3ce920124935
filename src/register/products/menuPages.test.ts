/*
 * Checks which products each page lists and in what order, on one small menu shared by the tests.
 * The table runs `list` for categories, dashboards and searches; the other tests build their own
 * `MenuPages` for editing and for opening hours, or try the name search and the page numbers
 * alone.
 */
import { exampleProducts } from "@/records/examples/products";
import type { Category, DashboardProduct, Product } from "@/records/menu";
import { fuzzySearch } from "@/ui/lists/useFuzzySearch";
import { ALL_PRODUCTS, BY_NAME, dashboardOf, MenuPages, pageOfDashboard } from "./menuPages";

const category = (ID: number, POS_ENABLED: 0 | 1 = 1): Category => ({
  ID,
  NAME: `Category ${ID}`,
  SEQ: ID,
  POS_ENABLED,
});
/**
 * `SEQ` 0 stands for a product without a place, which is expected after those with 1 and 2.
 */
const product = (ID: number, NAME: string, CATEGORY_ID: number, more: Partial<Product> = {}): Product => {
  return { ...exampleProducts.latte, ID, NAME, CATEGORY_ID, SEQ: 0, ...more };
};
const place = (DASHBOARD_ID: number, PRODUCT_ID: number, SEQ: number): DashboardProduct => {
  return { DASHBOARD_ID, PRODUCT_ID, SEQ };
};

const products = [
  product(1, "Iced Latte", 1),
  product(2, "Latte", 1, { SEQ: 2 }),
  product(3, "Croissant", 2),
  product(4, "Not on the register", 1, { POS_ENABLED: 0 }),
  product(5, "Latte Glass", 3), // its category isn't shown
  product(6, "Espresso", 1, { SEQ: 1 }),
];
const pages = new MenuPages(products, [category(1), category(2), category(3, 0)], 0);
/**
 * By `SEQ`, dashboard 4 holds 2, 5, 3 and 99. Product 5 drops out with its hidden category and 99
 * isn't on the menu, which leaves 2 and 3. The last placement belongs to another dashboard and
 * must not show up.
 */
const placements = [place(4, 3, 2), place(4, 2, 0), place(4, 5, 1), place(4, 99, 3), place(7, 6, 0)];
const favorites = pageOfDashboard(4);

test.each([
  ["a category in its order, what has no place last", 1, "", [6, 2, 1]],
  ["a category that the register doesn't show", 3, "", [5]],
  ["everything in shown categories, as the menu has it", ALL_PRODUCTS, "", [1, 2, 3, 6]],
  ["a dashboard as it was laid out, without what can't be sold", favorites, "", [2, 3]],
  ["a dashboard that is gone", pageOfDashboard(5), "", []],
  ["a search on every page of products, the best answer first", 2, " latte ", [2, 1]],
  ["a search on a dashboard, among its own products", favorites, "latte", [2]],
])("lists %s", async (_what, page, search, ids) => {
  // A blank search must give null, not an empty list: `list` takes an empty list for a search that
  // found nothing.
  const found = search.trim() ? await fuzzySearch(pages.all, search.trim(), BY_NAME) : null;
  expect(pages.list(page, found, placements).map(({ ID }) => ID)).toEqual(ids);
});

test("while the menu is edited, everything on it is listed", () => {
  // The last argument turns off both filters, so product 4, which isn't enabled, and product 5,
  // whose category is hidden, stay in.
  const edited = new MenuPages(products, [category(1), category(2), category(3, 0)], 0, true);
  expect(edited.all).toEqual(products);
  expect(edited.list(1, null, []).map(({ ID }) => ID)).toContain(4);
});

test("finds a word late in a long name", async () => {
  const bagel = product(7, "Smoked Salmon Bagel with Cream Cheese", 2);
  expect(await fuzzySearch([...products, bagel], "cheese", BY_NAME)).toEqual([bagel]);
});

test.each([
  ["before them", new Date(2024, 2, 5, 6, 59), 0],
  ["in them", new Date(2024, 2, 5, 7, 0), 1],
  ["after them", new Date(2024, 2, 5, 11, 0), 0],
  ["on another day", new Date(2024, 2, 6, 8, 0), 0],
])("offers a product with hours only in them: %s", (_when, time, count) => {
  // The hours run from minute 420 to 660 of day 2, a Tuesday. 6:59 is 419 and too early, 7:00 is
  // 420 and counts, 11:00 is 660 and no longer does, since the end is exclusive.
  const breakfast = product(1, "Porridge", 1, { AVAILABILITY: [{ DAY: 2, START: 7 * 60, END: 11 * 60 }] });
  expect(new MenuPages([breakfast], [category(1)], time.getTime()).all).toHaveLength(count);
});

test("knows the dashboard by its page", () => {
  expect(favorites).toBe(-14);
  expect(dashboardOf(-14)).toBe(4);
});
