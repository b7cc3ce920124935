import { refusalCode } from "@/backoffice/transport";
import { productIdOf } from "@/pricing/menuProducts";
import type { LineItem } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";

/**
 * What the cashier reads where the back office won't sell what they have agreed to sell without stock. Null when it has
 * refused for another reason.
 */
export const describeSoldOut =
  (failure: unknown, lines: LineItem[]): Thunk<string | null> =>
  (_, getState) => {
    if (refusalCode(failure) !== "PRODUCT_OUT_OF_STOCK") return null;
    const { products } = getState().menu;
    const isShort = (line: LineItem) =>
      !line.DATE_PAYED && (products.find(hasId(productIdOf(line)))?.INVENTORY ?? line.QUANTITY) < line.QUANTITY;
    const names = [...new Set(lines.filter(isShort).map(({ NAME }) => NAME))];
    const what = `${names.join(", ") || "An item"} in your cart ${names.length > 1 ? "are" : "is"}`;
    return `${what} now out of stock. Please clear cart and try again. Error: PRODUCT_OUT_OF_STOCK`;
  };
