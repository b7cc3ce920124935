import type { Ingredient } from "@/records/stock";
import { hasId, merge } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import type { Thunk } from "../reducer";
import { updateSelected } from "../selection";

/** The location's supply items. It is saved, so that stock checks have figures before the first load. */
type SupplyState = ListSliceState<Ingredient>;

const { sets, reducer } = defineSlice<SupplyState>(emptyList);

export const updateSupplyData = sets("data", "UPDATE_SUPPLY_DATA");

/** Changes the fields that are given; an item that isn't held joins the list. */
export const putSupply =
  (item: Partial<Ingredient> & Pick<Ingredient, "ID">): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().supply;
    dispatch(updateSupplyData(data.some(hasId(item.ID)) ? merge(data, item) : [...data, item as Ingredient]));
  };

export default reducer((on) => {
  on.addCase(updateSelected, (supply, { payload }) => ({ ...supply, selected: payload }));
});
