import { createReducer } from "@reduxjs/toolkit";

export type ReceiptState = Record<string, never>;

const initialState: ReceiptState = {};

export default createReducer(initialState, () => {});
