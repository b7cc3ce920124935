/*
 * Keeps the list of banks in the store. Adding, replacing and removing one all work on
 * `state.bank.data` and go through `updateBankData`, which sets the list as a whole.
 */
import type { StoreBank } from "@/records/staff";
import { changerOf, prependNew, replace, without } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import { followSelected } from "../selection";

/** The banks of the business days, newest first. */
type BankState = ListSliceState<StoreBank>;

const { sets, reducer } = defineSlice<BankState>(emptyList);

export const updateBankData = sets("data", "UPDATE_STORE_BANKS_DATA");

const changeBanks = changerOf((state) => state.bank.data, updateBankData);

export const addBank = changeBanks(prependNew<StoreBank>, { isQuiet: true });
export const updateBank = changeBanks(replace<StoreBank>, { isQuiet: true });
export const deleteBank = changeBanks(without<StoreBank>, { isQuiet: true });

/**
 * Without `followSelected`, the shared `UPDATE_SELECTED` would leave this slice's `selected` as it
 * was.
 */
export default reducer(followSelected);
