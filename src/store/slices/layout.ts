import { createReducer } from "@reduxjs/toolkit";

export type LayoutState = Record<string, never>;

const initialState: LayoutState = {};

export default createReducer(initialState, () => {});
