import { createReducer } from "@reduxjs/toolkit";

export type CashState = Record<string, never>;

const initialState: CashState = {};

export default createReducer(initialState, () => {});
