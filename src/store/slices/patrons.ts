import { createReducer } from "@reduxjs/toolkit";
import type { Patron } from "@/records/customers";
import { emptyList, type ListSliceState } from "../listSlice";

type PatronsState = ListSliceState<Patron>;

const initialState: PatronsState = emptyList;

export default createReducer(initialState, () => {});
