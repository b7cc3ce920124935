import { createReducer } from "@reduxjs/toolkit";

export type InventoryState = Record<string, never>;

const initialState: InventoryState = {};

export default createReducer(initialState, () => {});
