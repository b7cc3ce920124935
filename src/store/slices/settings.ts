import { createReducer } from "@reduxjs/toolkit";

export type SettingsState = Record<string, never>;

const initialState: SettingsState = {};

export default createReducer(initialState, () => {});
