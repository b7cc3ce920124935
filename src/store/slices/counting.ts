import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Time } from "@/records/common";

/** A count of many products or ingredients that nobody has saved yet. */
export interface Count {
  /** What was typed for each, by its `ID`, and when. */
  rows: Record<number, { typed: string; time: Time }>;
  /** The back office's count of ingredients that it was sent as. No answer came: it may be booked. */
  sent?: { ID: number; time: Time };
}

/** By what is counted, and who counts it. */
type CountingState = Record<string, Count>;

export const updateCounting = createAction<CountingState>("UPDATE_COUNTING");

export default createReducer({} as CountingState, (on) => {
  on.addCase(updateCounting, (_, { payload }) => payload);
});
