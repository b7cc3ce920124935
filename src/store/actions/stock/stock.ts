import { IngredientRequests } from "@/backoffice/SupplyRequests";
import type { Time } from "@/records/common";
import type { Product } from "@/records/menu";
import { change, hasId, merge, remove, wholeNumber } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateIngredientData } from "@/store/slices/ingredient";
import { updateInventory } from "@/store/slices/inventory";
import { updateProducts } from "@/store/slices/menu";
import { putSupply } from "@/store/slices/supply";
import { whileBound } from "@/store/whileBound";

interface ExpiredStock {
  /** The expiry's `ID`. */
  ID: number | string;
  QUANTITY: number;
  /** The product's `ID`. */
  PRODUCT: number | string;
}

/** Expired stock was thrown away. */
export const expireProduct =
  ({ ID, QUANTITY, PRODUCT }: ExpiredStock): Thunk =>
  (dispatch, getState) => {
    const { menu, inventory } = getState();
    // A product that isn't counted stays so: 0 would show it as out of stock.
    const isCounted = (product: Product) => product.ID === wholeNumber(PRODUCT) && product.INVENTORY != null;
    const lower = (product: Product) => ({ ...product, INVENTORY: Math.max(0, product.INVENTORY! - QUANTITY) });
    dispatch(updateProducts(change(menu.products, isCounted, lower)));
    dispatch(updateInventory({ expires: remove(inventory.expires, hasId(wholeNumber(ID))) }));
  };

/** An ingredient was counted or filled up. */
export const restockIngredient =
  (entry: { INGREDIENT_ID: number; DATE_CREATED: Time; STOCK: number }): Thunk =>
  (dispatch, getState) => {
    const { INGREDIENT_ID: ID, DATE_CREATED: LAST_STOCKED, STOCK } = entry;
    const { data } = getState().ingredient;
    if (!data.some(hasId(ID))) return;
    dispatch(updateIngredientData(merge(data, { ID, LAST_STOCKED, STOCK })));
    dispatch(updateIngredientStock(ID, STOCK));
  };

/** Tells every product made with the ingredient how much of it there is. */
export const updateIngredientStock =
  (ID: number, STOCK: number): Thunk =>
  (dispatch, getState) => {
    const isMadeWithIt = (product: Product) => !!product.INGREDIENTS?.some(hasId(ID));
    const restock = (product: Product) => ({ ...product, INGREDIENTS: merge(product.INGREDIENTS!, { ID, STOCK }) });
    dispatch(updateProducts(change(getState().menu.products, isMadeWithIt, restock)));
  };

/** As `hearOfProduct`, for what was done to an ingredient here. */
export const hearOfIngredient =
  (id: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (getState().hardware.connected) return;
    const ingredient = await whileBound(getState, IngredientRequests.fetchIngredient(id)).catch(() => null);
    if (ingredient) dispatch(putSupply(ingredient));
  };
