import type { Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";

/** The `ID` of the product that a line sold: lines from the back office hold it as text. 0 for anything else. */
export const productIdOf = (line: Pick<LineItem, "OBJECT_ID">): number => Number(line.OBJECT_ID) || 0;

const indexes = new WeakMap<Product[], Map<number, number>>();

/** Finds the category of a line's product. A menu is indexed once, and only when a line needs it. */
export const findCategories =
  (products: Product[]) =>
  (line: Pick<LineItem, "OBJECT_ID">): number | undefined => {
    if (!indexes.has(products))
      indexes.set(products, new Map(products.map(({ ID, CATEGORY_ID }) => [ID, CATEGORY_ID])));
    return indexes.get(products)?.get(productIdOf(line));
  };
