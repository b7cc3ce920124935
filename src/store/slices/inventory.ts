import { createAction, createReducer } from "@reduxjs/toolkit";
import type { InventoryButton, InventoryExpiry, InventoryLogEntry, InventoryRule } from "@/records/stock";
import { hasId, merge, remove, replace, upsert, wholeNumber } from "../changeList";
import type { Thunk } from "../reducer";

/** The stock of products that are counted themselves. Supplies stand in `supply`. */
export interface InventoryState {
  rules: InventoryRule[];
  buttons: InventoryButton[];
  consumptions: InventoryLogEntry[];
  expires: InventoryExpiry[];
}

const initialState: InventoryState = { rules: [], buttons: [], consumptions: [], expires: [] };

export const updateInventory = createAction<Partial<InventoryState>>("UPDATE_INVENTORY");
export const updateRules = createAction<InventoryRule[]>("UPDATE_RULES");
export const updateButtons = createAction<InventoryButton[]>("UPDATE_BUTTONS");
export const updateConsumptions = createAction<InventoryLogEntry[]>("UPDATE_CONSUMPTIONS");
export const updateExpires = createAction<InventoryExpiry[]>("UPDATE_EXPIRES");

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

export default createReducer(initialState, (on) => {
  on.addCase(updateInventory, (inventory, { payload }) => ({ ...inventory, ...payload }));
  on.addCase(updateRules, (inventory, { payload }) => ({ ...inventory, rules: payload }));
  on.addCase(updateButtons, (inventory, { payload }) => ({ ...inventory, buttons: payload }));
  on.addCase(updateConsumptions, (inventory, { payload }) => ({ ...inventory, consumptions: payload }));
  on.addCase(updateExpires, (inventory, { payload }) => ({ ...inventory, expires: payload }));
});
