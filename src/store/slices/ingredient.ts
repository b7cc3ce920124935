import type { Ingredient, IngredientUnit } from "@/records/stock";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

/** Supply items with their units, for the events that tell a new stock. Screens show those of `supply`. */
export interface IngredientState extends ListSliceState<Ingredient> {
  units: IngredientUnit[];
  stocks: unknown[];
}

const { sets, merges, reducer } = defineSlice<IngredientState>({ ...emptyList, units: [], stocks: [] });

export const updateIngredients = merges("UPDATE_INGREDIENTS");
export const updateIngredientData = sets("data", "UPDATE_INGREDIENT_DATA");

export default reducer();
