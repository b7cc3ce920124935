import { refusalCode } from "@/backoffice/transport";
import { productIdOf } from "@/pricing/menuProducts";
import type { LineItem } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";

/**
 * What the cashier reads where the back office won't sell what they have agreed to sell without stock. Null when it has
 * refused for another reason. A queued sale has no cart left to change, and its customer has the goods.
 */
export const describeSoldOut =
  (failure: unknown, lines: LineItem[], isQueued = false): Thunk<string | null> =>
  (_, getState) => {
    if (refusalCode(failure) !== "PRODUCT_OUT_OF_STOCK") return null;
    const { products } = getState().menu;
    const isShort = (line: LineItem) =>
      !line.DATE_PAYED && (products.find(hasId(productIdOf(line)))?.INVENTORY ?? line.QUANTITY) < line.QUANTITY;
    const names = [...new Set(lines.filter(isShort).map(({ NAME }) => NAME))];
    const what = names.join(", ") || "An item";
    const is = names.length > 1 ? "are" : "is";
    if (isQueued) return `${what} ${is} out of stock. Raise the count under "Inventory", then process the order again.`;
    return `${what} in your cart ${is} now out of stock. Please clear cart and try again. Error: PRODUCT_OUT_OF_STOCK`;
  };
