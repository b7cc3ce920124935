import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Time } from "@/records/common";

/** What was typed for each product or ingredient, by its `ID`, and when. */
export type Count = Record<number, { typed: string; time: Time }>;

/** Counts of many things that nobody has saved yet, by what is counted and who counts it. */
type CountingState = Record<string, Count>;

export const updateCounting = createAction<CountingState>("UPDATE_COUNTING");

export default createReducer({} as CountingState, (on) => {
  on.addCase(updateCounting, (_, { payload }) => payload);
});
