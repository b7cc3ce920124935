import { createReducer } from "@reduxjs/toolkit";

export type EntryState = Record<string, never>;

const initialState: EntryState = {};

export default createReducer(initialState, () => {});
