import { createAction } from "@reduxjs/toolkit";

/** Chooses the record that the list screens of the staff show: one choice for all of them, and for supplies. */
export const updateSelected = createAction<number | string | null>("UPDATE_SELECTED");
