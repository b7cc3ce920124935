import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { refusalCode } from "@/backoffice/transport";
import type { Product } from "@/records/menu";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { type KioskState, updateKiosk } from "@/store/slices/kiosk";
import { updateShop } from "@/store/slices/shop";
import { whileBound } from "@/store/whileBound";
import { settleHeldCards } from "../checkout/heldCards";

/** What a kiosk knows of its location. No socket tells it of changes. */
type KioskData = Pick<KioskState, "location" | "settings" | "deviceSettings" | "device">;

/** The loads are numbered: a slow one must not undo a later one. */
const loads = perStore(() => ({ started: 0, taken: 0 }));

/**
 * Reads menu and settings anew. An answer counts only while the cart is empty, so that no price changes under a
 * customer; after a failure the old ones stay. Resolves with false when the back office has removed this device.
 */
export const loadKiosk = (): Thunk<Promise<boolean>> => async (dispatch, getState) => {
  const numbers = loads(getState);
  const load = ++numbers.started;
  const counts = () => load > numbers.taken && getState().kiosk.cart.length === 0;
  try {
    const data = readData(await whileBound(getState, request<KioskData>("kiosk")));
    if (counts()) {
      numbers.taken = load;
      dispatch(updateKiosk(data));
      // The fee's rule and the internet reader are read there.
      dispatch(updateShop({ settings: data.settings, deviceSettings: data.deviceSettings }));
    }
    dispatch(settleHeldCards());
  } catch (failure) {
    if (refusalCode(failure) === "DEVICE_INVALID") return !counts();
    logConsole("The kiosk could not load its menu", failure);
  }
  return true;
};

function readData({ location, settings, deviceSettings, device }: KioskData) {
  const categories = location?.CATEGORIES;
  const isWhole = Array.isArray(categories) && categories.every(({ PRODUCTS }) => Array.isArray(PRODUCTS));
  if (!location || !isWhole || !settings || !deviceSettings || !device) throw new TypeError("A part of it is missing");
  const products = categories.flatMap(({ PRODUCTS }) => PRODUCTS ?? []).map(withGroups);
  const REDEEM_RULES = location.REDEEM_RULES ?? [];
  return { deviceSettings, settings, device, products, location: { ...location, REDEEM_RULES }, categories };
}

const withGroups = (product: Product): Product =>
  product.CUSTOMIZATIONS ? product : { ...product, CUSTOMIZATIONS: [] };
