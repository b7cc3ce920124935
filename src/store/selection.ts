import { type ActionReducerMapBuilder, createAction } from "@reduxjs/toolkit";

type Selected = number | string | null;

/** Chooses the record that the list screens of the staff show: one choice for all of them, and for supplies. */
export const updateSelected = createAction<Selected>("UPDATE_SELECTED");

/** For the reducers of their slices. */
export const followSelected = <State extends { selected: Selected }>(on: ActionReducerMapBuilder<State>): void =>
  void on.addCase(updateSelected, (state, { payload }) => ({ ...state, selected: payload }));
