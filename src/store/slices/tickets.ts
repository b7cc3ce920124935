import { createReducer } from "@reduxjs/toolkit";

export type TicketsState = Record<string, never>;

const initialState: TicketsState = {};

export default createReducer(initialState, () => {});
