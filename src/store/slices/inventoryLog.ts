import { createReducer } from "@reduxjs/toolkit";

export type InventoryLogState = Record<string, never>;

const initialState: InventoryLogState = {};

export default createReducer(initialState, () => {});
