import { createReducer } from "@reduxjs/toolkit";

export type LabelState = Record<string, never>;

const initialState: LabelState = {};

export default createReducer(initialState, () => {});
