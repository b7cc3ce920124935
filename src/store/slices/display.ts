import { createReducer } from "@reduxjs/toolkit";

export type DisplayState = Record<string, never>;

const initialState: DisplayState = {};

export default createReducer(initialState, () => {});
