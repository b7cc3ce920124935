import { createReducer } from "@reduxjs/toolkit";

export type TableState = Record<string, never>;

const initialState: TableState = {};

export default createReducer(initialState, () => {});
