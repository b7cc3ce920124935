import { getProduct } from "@/backoffice/products";
import type { Customization, Product } from "@/records/menu";
import { hasId } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { type KioskState, updateKiosk, updateKioskProducts } from "@/store/slices/kiosk";
import { updateShop } from "@/store/slices/shop";
import { readWhole, whileBound } from "@/store/whileBound";
import { asyncTimeout } from "@/values/wait";
import { settleSales } from "../checkout/journal/settleSales";

/** What a kiosk knows of its location. No socket tells it of changes. */
type KioskData = Pick<KioskState, "location" | "settings" | "deviceSettings" | "device">;

/** The loads are numbered: a slow one must not undo a later one. */
const loads = perStore(() => ({ started: 0, taken: 0 }));

/**
 * Reads menu and settings anew. An answer counts only while the cart is empty, so that no price changes under a
 * customer; after a failure, with which it rejects, the old ones stay.
 */
export const loadKiosk = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const numbers = loads(getState);
  const load = ++numbers.started;
  const counts = () => load > numbers.taken && getState().kiosk.cart.length === 0;
  const data = readData(await readWhole(getState, "kiosk"));
  if (counts()) {
    numbers.taken = load;
    dispatch(updateKiosk(data));
    // The fee's rule and the internet reader are read there.
    dispatch(updateShop({ settings: data.settings, deviceSettings: data.deviceSettings }));
  }
  dispatch(settleSales());
};

/** How long a customer who wants to pay waits for the answer. */
const PATIENCE_MS = 4000;

/**
 * Looks once more, before the order is paid, what of it can still be made, and names what can't. The menu learns it, too;
 * its prices stay as they are. Without an answer nothing is held against the order.
 */
export const findSoldOut = (): Thunk<Promise<string[]>> => async (dispatch, getState) => {
  const order = getState().kiosk.cart;
  const ids = new Set(order.flatMap(({ OBJECT_ID }) => OBJECT_ID ?? []).map(Number));
  const read = (id: number) => whileBound(getState, getProduct(id)).catch(() => null);
  const answers = await Promise.race([Promise.all([...ids].map(read)), asyncTimeout(PATIENCE_MS)]);
  const found = (answers || []).filter((product) => !!product);
  const { products, cart } = getState().kiosk;
  const renew = (product: Product) => {
    const { INVENTORY, KIOSK_ENABLED } = found.find(hasId(product.ID)) ?? product;
    return { ...product, INVENTORY, KIOSK_ENABLED };
  };
  dispatch(updateKioskProducts(products.map(renew)));

  const left = new Map(found.map(({ ID, KIOSK_ENABLED, INVENTORY }) => [ID, KIOSK_ENABLED ? INVENTORY : 0]));
  const missing = cart.filter(({ OBJECT_ID, QUANTITY }) => {
    const count = left.get(Number(OBJECT_ID));
    if (OBJECT_ID === null || count == null) return false; // a fee, or not counted
    left.set(Number(OBJECT_ID), count - QUANTITY);
    return count < QUANTITY;
  });
  return [...new Set(missing.map(({ NAME }) => NAME))];
};

function readData({ location, settings, deviceSettings, device }: KioskData) {
  const categories = location?.CATEGORIES;
  const isWhole = Array.isArray(categories) && categories.every(({ PRODUCTS }) => Array.isArray(PRODUCTS));
  if (!location || !isWhole || !settings || !deviceSettings || !device) throw new TypeError("A part of it is missing");
  const products = categories.flatMap(({ PRODUCTS }) => PRODUCTS ?? []).flatMap(asSoldAlone);
  const REDEEM_RULES = location.REDEEM_RULES ?? [];
  return { deviceSettings, settings, device, products, location: { ...location, REDEEM_RULES }, categories };
}

/**
 * The product with the options that are switched on; none where a customer can't order it alone: somebody has to weigh
 * or price it, or what has to be chosen is off.
 */
function asSoldAlone(product: Product): Product[] {
  if (product.VARIABLE || product.WEIGHT_UNIT_COST) return [];
  const CUSTOMIZATIONS = (product.CUSTOMIZATIONS ?? []).map((group) => ({
    ...group,
    OPTIONS: group.ENABLED === 0 ? [] : group.OPTIONS.filter(({ ENABLED }) => ENABLED !== 0),
  }));
  const canBeMet = ({ REQUIRED, MIN_SELECTIONS, DEPENDENCIES, OPTIONS }: Customization) =>
    !REQUIRED || DEPENDENCIES?.length || OPTIONS.length >= Math.max(1, MIN_SELECTIONS);
  if (!CUSTOMIZATIONS.every(canBeMet)) return [];
  return [{ ...product, CUSTOMIZATIONS: CUSTOMIZATIONS.filter(({ OPTIONS }) => OPTIONS.length > 0) }];
}
