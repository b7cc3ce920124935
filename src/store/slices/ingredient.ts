import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Ingredient, IngredientUnit } from "@/records/stock";
import { emptyList, type ListSliceState } from "../listSlice";

/** Supply items with their units, for the events that tell a new stock. Screens show those of `supply`. */
export interface IngredientState extends Omit<ListSliceState<Ingredient>, "serverData"> {
  units: IngredientUnit[];
  stocks: unknown[];
}

const { serverData: _, ...list } = emptyList;
const initialState: IngredientState = { ...list, units: [], stocks: [] };

export const updateIngredients = createAction<Partial<IngredientState>>("UPDATE_INGREDIENTS");
export const updateIngredientData = createAction<Ingredient[]>("UPDATE_INGREDIENT_DATA");

export default createReducer(initialState, (on) => {
  on.addCase(updateIngredients, (ingredient, { payload }) => ({ ...ingredient, ...payload }));
  on.addCase(updateIngredientData, (ingredient, { payload }) => ({ ...ingredient, data: payload }));
});
