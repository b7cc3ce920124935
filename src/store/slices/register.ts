import { createReducer } from "@reduxjs/toolkit";

export type RegisterState = Record<string, never>;

const initialState: RegisterState = {};

export default createReducer(initialState, () => {});
