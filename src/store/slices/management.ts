import { createReducer } from "@reduxjs/toolkit";

export type ManagementState = Record<string, never>;

const initialState: ManagementState = {};

export default createReducer(initialState, () => {});
