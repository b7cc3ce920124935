import { createReducer } from "@reduxjs/toolkit";

export type KioskState = Record<string, never>;

const initialState: KioskState = {};

export default createReducer(initialState, () => {});
