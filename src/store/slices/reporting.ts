import { createReducer } from "@reduxjs/toolkit";

export type ReportingState = Record<string, never>;

const initialState: ReportingState = {};

export default createReducer(initialState, () => {});
