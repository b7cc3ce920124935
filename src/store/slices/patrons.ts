import { createReducer } from "@reduxjs/toolkit";

export type PatronsState = Record<string, never>;

const initialState: PatronsState = {};

export default createReducer(initialState, () => {});
