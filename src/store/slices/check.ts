import { createReducer } from "@reduxjs/toolkit";
import { emptyList, type ListSliceState } from "../listSlice";
import { updateSelected } from "../selection";

/** A list without a screen. The checks of the tables stand in `table`. */
type CheckState = ListSliceState<unknown>;

const initialState: CheckState = emptyList;

export default createReducer(initialState, (on) => {
  on.addCase(updateSelected, (check, { payload }) => ({ ...check, selected: payload }));
});
