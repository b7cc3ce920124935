import type { StoreBank } from "@/records/staff";
import { hasId, remove, replace } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import type { Thunk } from "../reducer";
import { updateSelected } from "../selection";

/** The banks of the business days, newest first. */
type BankState = ListSliceState<StoreBank>;

const { sets, reducer } = defineSlice<BankState>(emptyList);

export const updateBankData = sets("data", "UPDATE_STORE_BANKS_DATA");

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

export default reducer((on) => {
  on.addCase(updateSelected, (bank, { payload }) => ({ ...bank, selected: payload }));
});
