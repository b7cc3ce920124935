import type { Ingredient } from "@/records/stock";
import { changerOf, mergeOrAppend } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import { followSelected } from "../selection";

/** The location's supply items. It is saved, so that stock checks have figures before the first load. */
type SupplyState = ListSliceState<Ingredient>;

const { sets, reducer } = defineSlice<SupplyState>(emptyList);

export const updateSupplyData = sets("data", "UPDATE_SUPPLY_DATA");

/** Changes the fields that are given; an item that isn't held joins the list. */
export const putSupply = changerOf((state) => state.supply.data, updateSupplyData)(mergeOrAppend<Ingredient>);

export default reducer(followSelected);
