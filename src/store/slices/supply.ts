import { createReducer } from "@reduxjs/toolkit";

export type SupplyState = Record<string, never>;

const initialState: SupplyState = {};

export default createReducer(initialState, () => {});
