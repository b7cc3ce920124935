import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import { updateSelected } from "../selection";

/** A list without a screen. The checks of the tables stand in `table`. */
type CheckState = ListSliceState<unknown>;

const { reducer } = defineSlice<CheckState>(emptyList);

export default reducer((on) => {
  on.addCase(updateSelected, (check, { payload }) => ({ ...check, selected: payload }));
});
