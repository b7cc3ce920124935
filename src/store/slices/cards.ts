import { createReducer } from "@reduxjs/toolkit";

export type CardsState = Record<string, never>;

const initialState: CardsState = {};

export default createReducer(initialState, () => {});
