import { createReducer } from "@reduxjs/toolkit";

export type SetupState = Record<string, never>;

const initialState: SetupState = {};

export default createReducer(initialState, () => {});
