import { createReducer } from "@reduxjs/toolkit";

export type MenuState = Record<string, never>;

const initialState: MenuState = {};

export default createReducer(initialState, () => {});
