import { createReducer } from "@reduxjs/toolkit";

export type BankState = Record<string, never>;

const initialState: BankState = {};

export default createReducer(initialState, () => {});
