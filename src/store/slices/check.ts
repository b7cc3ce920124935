import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import { followSelected } from "../selection";

/** A list without a screen. The checks of the tables stand in `table`. */
type CheckState = ListSliceState<unknown>;

export default defineSlice<CheckState>(emptyList).reducer(followSelected);
