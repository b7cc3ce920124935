import type { Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";

/** The `ID` of the product that a line sold: lines from the back office hold it as text. 0 for anything else. */
export const productIdOf = (line: Pick<LineItem, "OBJECT_ID">): number => Number(line.OBJECT_ID) || 0;

/** Finds the category of a line's product. The menu is indexed once, and only when a line needs it. */
export function findCategories(products: Product[]): (line: Pick<LineItem, "OBJECT_ID">) => number | undefined {
  let categories: Map<number, number> | undefined;
  return (line) => {
    categories ??= new Map(products.map((product) => [product.ID, product.CATEGORY_ID]));
    return categories.get(productIdOf(line));
  };
}
