import { createReducer } from "@reduxjs/toolkit";

export type ShopState = Record<string, never>;

const initialState: ShopState = {};

export default createReducer(initialState, () => {});
