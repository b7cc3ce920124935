import { createReducer } from "@reduxjs/toolkit";

export type ReportState = Record<string, never>;

const initialState: ReportState = {};

export default createReducer(initialState, () => {});
