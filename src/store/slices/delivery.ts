import { createReducer } from "@reduxjs/toolkit";

export type DeliveryState = Record<string, never>;

const initialState: DeliveryState = {};

export default createReducer(initialState, () => {});
