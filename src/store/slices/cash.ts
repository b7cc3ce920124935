import type { CashDrawer, CashDrawerEvent } from "@/records/staff";
import { change, hasId, remove, replace } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import type { Thunk } from "../reducer";
import { updateSelected } from "../selection";

/** The location's cash drawers and its drivers' banks, newest first. */
type CashState = ListSliceState<CashDrawer>;

const { sets, reducer } = defineSlice<CashState>(emptyList);

export const updateCashDrawerData = sets("data", "UPDATE_CASH_DRAWER_DATA");

export const addCashbox =
  (drawer: CashDrawer): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().cash;
    dispatch(updateCashDrawerData(data.some(hasId(drawer.ID)) ? data : [drawer, ...data]));
  };

export const updateCashbox =
  (drawer: CashDrawer): Thunk =>
  (dispatch, getState) => {
    const { data } = getState().cash;
    if (data.some(hasId(drawer.ID))) dispatch(updateCashDrawerData(replace(data, drawer)));
  };

export const removeCashbox =
  ({ ID }: Pick<CashDrawer, "ID">): Thunk =>
  (dispatch, getState) =>
    dispatch(updateCashDrawerData(remove(getState().cash.data, hasId(ID))));

export const addPayin =
  (event: CashDrawerEvent): Thunk =>
  (dispatch, getState) => {
    const isIts = ({ MANAGEMENT_ID }: CashDrawer) => MANAGEMENT_ID != null && MANAGEMENT_ID === event.MANAGEMENT_ID;
    // The reply to the pay-in may have been quicker.
    const isHeld = ({ PAYINS }: CashDrawer) => event.ID != null && PAYINS?.some(({ ID }) => ID === event.ID);
    const take = (drawer: CashDrawer) =>
      isHeld(drawer) ? drawer : { ...drawer, PAYINS: [...(drawer.PAYINS ?? []), event] };
    dispatch(updateCashDrawerData(change(getState().cash.data, isIts, take)));
  };

export default reducer((on) => {
  on.addCase(updateSelected, (cash, { payload }) => ({ ...cash, selected: payload }));
});
