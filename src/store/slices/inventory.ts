import type { InventoryButton, InventoryExpiry, InventoryLogEntry, InventoryRule } from "@/records/stock";
import { hasId, merge, remove, replace, upsert, wholeNumber } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** The stock of products that are counted themselves. Supplies stand in `supply`. */
export interface InventoryState {
  rules: InventoryRule[];
  buttons: InventoryButton[];
  consumptions: InventoryLogEntry[];
  expires: InventoryExpiry[];
}

const { sets, merges, reducer } = defineSlice<InventoryState>({
  rules: [],
  buttons: [],
  consumptions: [],
  expires: [],
});

export const updateInventory = merges("UPDATE_INVENTORY");
export const updateRules = sets("rules", "UPDATE_RULES");
export const updateButtons = sets("buttons", "UPDATE_BUTTONS");
export const updateConsumptions = sets("consumptions", "UPDATE_CONSUMPTIONS");
export const updateExpires = sets("expires", "UPDATE_EXPIRES");

export const addRules =
  (rules: InventoryRule[]): Thunk =>
  (dispatch, getState) =>
    dispatch(updateRules([...getState().inventory.rules, ...rules]));

export const addButton =
  (button: Omit<InventoryButton, "ID"> & { ID: number | string }): Thunk =>
  (dispatch, getState) =>
    dispatch(updateButtons(upsert(getState().inventory.buttons, { ...button, ID: wholeNumber(button.ID) })));

export const saveButton =
  (button: InventoryButton): Thunk =>
  (dispatch, getState) =>
    dispatch(updateButtons(replace(getState().inventory.buttons, button)));

export const removeButton =
  ({ ID }: Pick<InventoryButton, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateButtons(remove(getState().inventory.buttons, hasId(ID))));

export const addConsumption =
  (entry: InventoryLogEntry): Thunk =>
  (dispatch, getState) =>
    dispatch(updateInventory({ consumptions: upsert(getState().inventory.consumptions, entry) }));

export const addExpiry =
  (expiry: InventoryExpiry): Thunk =>
  (dispatch, getState) =>
    dispatch(updateInventory({ expires: upsert(getState().inventory.expires, expiry) }));

/** How much of an expiry still waits to be confirmed. */
export const updateStock =
  ({ ID, QUANTITY }: { ID: number | string; QUANTITY: number }): Thunk =>
  (dispatch, getState) =>
    dispatch(updateInventory({ expires: merge(getState().inventory.expires, { ID: wholeNumber(ID), QUANTITY }) }));

export default reducer();
