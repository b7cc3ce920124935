import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { locationSetting } from "@/records/settings";
import { areScansResting, canSaleGrow, sellScanned } from "@/register/scanner/sellScanned";
import { isUntouched } from "@/store/actions/checkout/rewards";
import type { Thunk } from "@/store/reducer";
import { tellCashier } from "@/store/tellCashier";

/** A product was scanned on another device. It lands in the cart of the one register that is named for that. */
export const productScanned =
  (PAYLOAD: { ID: number | string }): Thunk =>
  (dispatch, getState) => {
    logBreadcrumb("SCAN_HEARD", { PAYLOAD });
    const { shop, menu, cart } = getState();
    if (locationSetting(shop.settings, "BARCODE_SCAN_DEVICE") !== String(shop.device?.ID)) return;
    const product = menu.products.find(({ ID }) => String(ID) === String(PAYLOAD.ID));
    if (!product) {
      const extra = { CART: cart, PRODUCTS: menu.products.map(({ ID }) => ID), PAYLOAD };
      logException("POS_SCAN_NO_PRODUCT_FOUND", new Error("INVALID_PRODUCT"), LOG_SEVERITY.error, extra);
      return tellCashier("Not Added", "A product was scanned that this register's menu doesn't have.");
    }
    const tellNot = (why: string) => tellCashier("Not Added", `${product.NAME} was scanned, but ${why}`);
    const tellNotSent = () =>
      tellCashier("Not Sent to the Kitchen", `${product.NAME} is in the cart, but the kitchen did not get it.`);
    if (areScansResting()) tellNot("the register was locked or in edit mode. Please scan it again.");
    else if (!dispatch(isUntouched()) || !canSaleGrow())
      tellNot("this sale is being paid. Finish it, then scan again.");
    else if (!dispatch(sellScanned(product, tellNotSent)))
      tellNot("something has to be chosen for it. Please ring it up here.");
  };
