import { createReducer } from "@reduxjs/toolkit";

export type CheckoutState = Record<string, never>;

const initialState: CheckoutState = {};

export default createReducer(initialState, () => {});
