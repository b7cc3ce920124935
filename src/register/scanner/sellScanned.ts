import type { Product } from "@/records/menu";
import { getContentContainer, getStore } from "@/running";
import { addCartLine } from "@/store/actions/cart/cart";
import { isLocked } from "@/store/pinProtect";
import type { Thunk } from "@/store/reducer";
import { SaleLeft } from "@/store/sale";
import { isLockOpen } from "@/ui/dialogs/openSheets";
import { findUnmetGroup } from "../productDialog/groupChecks";
import { buildLine, draftProduct } from "../productDialog/lineDraft";

/**
 * Adds one of a scanned product, as it comes. False: it can't be sold so, because its price, its weight or an option
 * has to be chosen first.
 */
export const sellScanned =
  (product: Product, tellNotSent: () => void): Thunk<boolean> =>
  (dispatch) => {
    const draft = draftProduct(product);
    if (product.VARIABLE || product.WEIGHT_UNIT_COST || findUnmetGroup(product, draft.customizations)) return false;
    dispatch(addCartLine(buildLine(draft))).catch((failure) => failure instanceof SaleLeft || tellNotSent());
    return true;
  };

/** In checkout a sale takes more products only until something is paid, or the back office or the kitchen has it. */
export function canSaleGrow(): boolean {
  if (getContentContainer()?.getCurrentRoute()?.name !== "Checkout") return true;
  const { checkout, ticket } = getStore()!.getState();
  return (
    (checkout.step === "TYPE" || checkout.step === "PAYMENT") &&
    ticket.sources.length === 0 &&
    ticket.id === null &&
    !checkout.isFiredTicket
  );
}

/** No scan counts, wherever it was made, while the register is locked or its menu is being edited. */
export const areScansResting = (): boolean => isLockOpen() || isLocked() || getStore()!.getState().cart.edit;
