import { createReducer } from "@reduxjs/toolkit";

export type TicketState = Record<string, never>;

const initialState: TicketState = {};

export default createReducer(initialState, () => {});
