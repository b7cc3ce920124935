import { createReducer } from "@reduxjs/toolkit";

export type HardwareState = Record<string, never>;

const initialState: HardwareState = {};

export default createReducer(initialState, () => {});
