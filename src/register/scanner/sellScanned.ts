import type { Product } from "@/records/menu";
import { addCartLine } from "@/store/actions/cart/cart";
import type { Thunk } from "@/store/reducer";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { findUnmetGroup } from "../productDialog/groupChecks";
import { buildLine, draftProduct } from "../productDialog/lineDraft";

/**
 * Adds one of a scanned product, as it comes. False: it can't be sold so, because its price, its weight or an option
 * has to be chosen first.
 */
export const sellScanned =
  (product: Product): Thunk<boolean> =>
  (dispatch) => {
    const draft = draftProduct(product);
    if (product.VARIABLE || product.WEIGHT_UNIT_COST || findUnmetGroup(product, draft.customizations)) return false;
    dispatch(addCartLine(buildLine(draft))).catch(tellNotSent);
    return true;
  };
