import type { Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { perObject } from "@/values/perObject";

/** The `ID` of the product that a line sold: lines from the back office hold it as text. 0 for anything else. */
export const productIdOf = (line: Pick<LineItem, "OBJECT_ID">): number => Number(line.OBJECT_ID) || 0;

const indexCategories = perObject(
  (products: Product[]) => new Map(products.map(({ ID, CATEGORY_ID }) => [ID, CATEGORY_ID])),
);

/** Finds the category of a line's product. A menu is indexed once, and only when a line needs it. */
export const findCategories =
  (products: Product[]) =>
  (line: Pick<LineItem, "OBJECT_ID">): number | undefined =>
    indexCategories(products).get(productIdOf(line));
