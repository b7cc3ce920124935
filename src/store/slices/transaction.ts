import { createReducer } from "@reduxjs/toolkit";

export type TransactionState = Record<string, never>;

const initialState: TransactionState = {};

export default createReducer(initialState, () => {});
