import { createReducer } from "@reduxjs/toolkit";

export type ChecklistsState = Record<string, never>;

const initialState: ChecklistsState = {};

export default createReducer(initialState, () => {});
