import { createReducer } from "@reduxjs/toolkit";

export type OfflineState = Record<string, never>;

const initialState: OfflineState = {};

export default createReducer(initialState, () => {});
