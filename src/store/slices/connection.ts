import { createReducer } from "@reduxjs/toolkit";

export type ConnectionState = Record<string, never>;

const initialState: ConnectionState = {};

export default createReducer(initialState, () => {});
