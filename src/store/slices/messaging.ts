import { createReducer } from "@reduxjs/toolkit";

export type MessagingState = Record<string, never>;

const initialState: MessagingState = {};

export default createReducer(initialState, () => {});
