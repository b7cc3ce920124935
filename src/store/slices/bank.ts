import { createAction, createReducer } from "@reduxjs/toolkit";
import type { StoreBank } from "@/records/staff";
import { hasId, remove, replace } from "../changeList";
import { emptyList, type ListSliceState } from "../listSlice";
import type { Thunk } from "../reducer";
import { updateSelected } from "../selection";

/** The banks of the business days, newest first. */
type BankState = ListSliceState<StoreBank>;

const initialState: BankState = emptyList;

export const updateBankData = createAction<StoreBank[]>("UPDATE_STORE_BANKS_DATA");

export const addBank =
  (bank: StoreBank): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().bank;
    if (!data.some(hasId(bank.ID))) dispatch(updateBankData([bank, ...data]));
  };

export const updateBank =
  (bank: StoreBank): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().bank;
    if (data.some(hasId(bank.ID))) dispatch(updateBankData(replace(data, bank)));
  };

export const deleteBank =
  ({ ID }: Pick<StoreBank, "ID">): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().bank;
    if (data.some(hasId(ID))) dispatch(updateBankData(remove(data, hasId(ID))));
  };

export default createReducer(initialState, (on) => {
  on.addCase(updateSelected, (bank, { payload }) => ({ ...bank, selected: payload }));
  on.addCase(updateBankData, (bank, { payload }) => ({ ...bank, data: payload }));
});
