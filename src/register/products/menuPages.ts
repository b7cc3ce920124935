import type { Category, DashboardProduct, Product } from "@/records/menu";
import type { MenuState } from "@/store/slices/menu";
import { compareSequence } from "@/values/sequence";

// What the register shows is a page of products, named by one number (`category` of the `register` slice): a category
// by its `ID`, a dashboard by -10 minus its `ID`, or one of these two.
export const ALL_PRODUCTS = -1;
export const DISCOUNTS_AND_FEES = -2;

export const pageOfDashboard = (id: number) => -10 - id;
/** The `ID` of the dashboard that a page shows. */
export const dashboardOf = (page: number) => Math.abs(page + 10);
export const isDashboard = (page: number) => page <= -10;
export const isCategory = (page: number) => page > 0;

/** The page that shows for the one chosen: "All" for one that has no tab, such as a dashboard that was deleted. */
export function shownPage(
  page: number,
  { categories, dashboard }: Pick<MenuState, "categories" | "dashboard">,
): number {
  if (isDashboard(page)) return dashboard.data.some(({ ID }) => ID === dashboardOf(page)) ? page : ALL_PRODUCTS;
  if (isCategory(page))
    return categories.some(({ ID, POS_ENABLED }) => ID === page && POS_ENABLED) ? page : ALL_PRODUCTS;
  return page;
}

/** What can be sold here now, or all there is to edit, laid out so that each page is found at once. */
export class MenuPages {
  /** Of the categories that the register shows, in the menu's order. To edit, of all. */
  readonly all: Product[];
  private readonly categories = new Map<number, Product[]>();

  constructor(products: Product[], categories: Category[], time: number, isEditing = false) {
    const isOffered = (product: Product) => product.POS_ENABLED && isItemAvailable(product, time) !== "HIDE_ITEM";
    const offered = isEditing ? products : products.filter(isOffered);
    const shown = new Set(categories.filter((category) => category.POS_ENABLED).map((category) => category.ID));
    this.all = isEditing ? products : offered.filter((product) => shown.has(product.CATEGORY_ID));
    for (const product of offered) {
      const page = this.categories.get(product.CATEGORY_ID);
      if (page) page.push(product);
      else this.categories.set(product.CATEGORY_ID, [product]);
    }
    for (const page of this.categories.values()) page.sort(compareSequence);
  }

  /** What a search has `found` among all products shows on any page; only a dashboard keeps to its own. */
  list(page: number, found: Product[] | null, placements: DashboardProduct[]): Product[] {
    if (isCategory(page) && !found) return this.categories.get(page) ?? [];
    return isDashboard(page) ? place(found ?? this.all, dashboardOf(page), placements) : (found ?? this.all);
  }
}

export const BY_NAME = { keys: ["NAME"], threshold: 0.3 };

/** Products in the order in which they lie on a dashboard. */
function place(products: Product[], dashboard: number, placements: DashboardProduct[]): Product[] {
  const known = new Map(products.map((product) => [product.ID, product]));
  return placements
    .filter((placement) => placement.DASHBOARD_ID === dashboard)
    .sort((a, b) => a.SEQ - b.SEQ)
    .flatMap((placement) => known.get(placement.PRODUCT_ID) ?? []);
}

/** Whether its hours hide an item at a time. One without hours is always offered. */
export function isItemAvailable({ AVAILABILITY }: Product, time: number): "HIDE_ITEM" | "OFFERED" {
  if (!AVAILABILITY?.length) return "OFFERED";
  const date = new Date(time);
  const minute = date.getHours() * 60 + date.getMinutes();
  const isDue = AVAILABILITY.some(({ DAY, START, END }) => DAY === date.getDay() && START <= minute && minute < END);
  return isDue ? "OFFERED" : "HIDE_ITEM";
}
