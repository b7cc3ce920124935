import type { CashDrawer, CashDrawerEvent } from "@/records/staff";
import { change, changerOf, prependNew, replace, without } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import { followSelected } from "../selection";

/** The location's cash drawers and its drivers' banks, newest first. */
type CashState = ListSliceState<CashDrawer>;

const { sets, reducer } = defineSlice<CashState>(emptyList);

export const updateCashDrawerData = sets("data", "UPDATE_CASH_DRAWER_DATA");

const changeDrawers = changerOf((state) => state.cash.data, updateCashDrawerData);

export const addCashbox = changeDrawers(prependNew<CashDrawer>);
export const removeCashbox = changeDrawers(without<CashDrawer>);
export const updateCashbox = changeDrawers(replace<CashDrawer>, { isQuiet: true });

export const addPayin = changeDrawers((drawers, event: CashDrawerEvent) => {
  const isIts = ({ MANAGEMENT_ID }: CashDrawer) => MANAGEMENT_ID != null && MANAGEMENT_ID === event.MANAGEMENT_ID;
  // The reply to the pay-in may have been quicker.
  const isHeld = ({ PAYINS }: CashDrawer) => event.ID != null && PAYINS?.some(({ ID }) => ID === event.ID);
  return change(drawers, isIts, (drawer) =>
    isHeld(drawer) ? drawer : { ...drawer, PAYINS: [...(drawer.PAYINS ?? []), event] },
  );
});

export default reducer(followSelected);
