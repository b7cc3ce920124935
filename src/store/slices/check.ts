import { createReducer } from "@reduxjs/toolkit";

export type CheckState = Record<string, never>;

const initialState: CheckState = {};

export default createReducer(initialState, () => {});
