import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Time } from "@/records/common";

interface CountedRow {
  typed: string;
  time: Time;
  /** Of an ingredient: how much of it there should have been then. */
  expected?: number;
}

/** A count of many products or ingredients that nobody has saved yet. */
export interface Count {
  /** What was typed for each, by its `ID`. */
  rows: Record<number, CountedRow>;
  /** The back office's count of ingredients that it was sent as. No answer came: it may be booked. */
  sent?: { ID: number; time: Time };
}

/** By what is counted, and who counts it. */
type CountingState = Record<string, Count>;

export const updateCounting = createAction<CountingState>("UPDATE_COUNTING");

export default createReducer({} as CountingState, (on) => {
  on.addCase(updateCounting, (_, { payload }) => payload);
});
