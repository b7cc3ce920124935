import { createReducer } from "@reduxjs/toolkit";

export type CartState = Record<string, never>;

const initialState: CartState = {};

export default createReducer(initialState, () => {});
