import { request } from "@/backoffice/request";
import type { CashDrawer, StoreBank } from "@/records/staff";
import type { Thunk } from "@/store/reducer";
import { updateBankData } from "@/store/slices/bank";
import { updateCashDrawerData } from "@/store/slices/cash";
import { whileBound } from "@/store/whileBound";

/** Above every record's `ID`: asks for the newest. */
const NEWEST = 100000000;

export const loadCashDrawerData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  dispatch(updateCashDrawerData(await whileBound(getState, request<CashDrawer[]>(`cashbox_management/${NEWEST}`))));
};

export const loadStoreBanksData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  dispatch(updateBankData(await whileBound(getState, request<StoreBank[]>(`storebanks/v2/bulk/${NEWEST}`))));
};

/** The open drawer that this device takes cash into: its own or the whole location's, never a driver's bank. */
export const getCurrentCashDrawer = (): Thunk<Promise<CashDrawer | null>> => async (_, getState) => {
  const { cash, shop } = getState();
  const drawer = cash.data.find(
    ({ DEVICE_ID, EMPLOYEE_ID, DATE_OPEN, DATE_CLOSE }) =>
      (DEVICE_ID == null || DEVICE_ID === shop.device?.ID) && !EMPLOYEE_ID && DATE_OPEN && DATE_CLOSE == null,
  );
  return drawer ?? request<CashDrawer | null>("cashboxManagement/active", "GET", null);
};
