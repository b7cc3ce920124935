import { createReducer } from "@reduxjs/toolkit";

export type IngredientState = Record<string, never>;

const initialState: IngredientState = {};

export default createReducer(initialState, () => {});
