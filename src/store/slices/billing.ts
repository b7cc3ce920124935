import { createReducer } from "@reduxjs/toolkit";

export type BillingState = Record<string, never>;

const initialState: BillingState = {};

export default createReducer(initialState, () => {});
