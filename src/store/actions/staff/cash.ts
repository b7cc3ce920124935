// The cash drawers. Whatever the back office answers about one goes into its row of the list.
import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import { isRefusal, type Method } from "@/backoffice/transport";
import type { PaymentSource } from "@/records/checkout";
import { type Cents, FIRST_CURSOR } from "@/records/common";
import { locationSetting } from "@/records/settings";
import type { CashDrawer, CashDrawerEvent, DrawerDetail } from "@/records/staff";
import { type RootState, type Thunk, updateSlice } from "@/store/reducer";
import { addCashbox, updateCashbox, updateCashDrawerData } from "@/store/slices/cash";
import { storeReply, whileBound } from "@/store/whileBound";
import { sumOf } from "@/values/sum";
import { asyncTimeout } from "@/values/wait";

/** Null where none was asked for. */
type Pin = string | null;

/** A pay-in or pay-out as it is sent, for a drawer or a bank. */
export interface CashEventBody {
  AMOUNT: Cents;
  NOTES: string;
  /** The receipt, as a JPEG. */
  PICTURE: { base64?: string } | null;
  EMPLOYEE_PIN: Pin;
}

export const loadCashDrawerData = () =>
  storeReply(listOf(request<CashDrawer[]>(`cashbox_management/${FIRST_CURSOR}`)), updateCashDrawerData);

/** One drawer, with its events and its cash sales. */
export const loadCashDrawer =
  (ID: number): Thunk<Promise<CashDrawer>> =>
  async (dispatch, getState) => {
    const detail = await whileBound(getState, request<DrawerDetail>(`cashboxManagement/cash_drawers/${ID}`));
    const drawer = { ...detail.CASHBOX, PAYINS: detail.PAYINS ?? [], CASH_SALES: detail.CASH_SALES };
    dispatch(updateCashbox(drawer));
    return drawer;
  };

/**
 * The open drawer that this device takes cash into. No event tells of a drawer that was closed elsewhere, so the list
 * counts only when the back office doesn't answer.
 */
export const getCurrentCashDrawer = (): Thunk<Promise<CashDrawer | null>> => async (_, getState) => {
  try {
    return await request<CashDrawer | null>("cashboxManagement/active");
  } catch (failure) {
    const isOpen = ({ DATE_OPEN, DATE_CLOSE }: CashDrawer) => DATE_OPEN && DATE_CLOSE == null;
    const drawer = getState().cash.data.find((each) => takesOurCash(getState(), each) && isOpen(each));
    if (!drawer || isRefusal(failure)) throw failure;
    return drawer;
  }
};

/** Whether this device's cash goes there: its own drawer or the whole location's, never a driver's bank. */
const takesOurCash = ({ shop }: RootState, { DEVICE_ID, EMPLOYEE_ID }: CashDrawer): boolean =>
  !EMPLOYEE_ID && (DEVICE_ID == null || DEVICE_ID === shop.device?.ID);

/** How long a cashier waits to hear whether a drawer is open. */
const PATIENCE = 5000;

/** Whether cash has its drawer; also true where nobody wants one. Null when nobody answers. */
export const hasOpenDrawer = (): Thunk<Promise<boolean | null>> => async (dispatch, getState) => {
  if (locationSetting(getState().shop.settings, "REQUIRE_CASH_DRAWER") !== "1") return true;
  const unknown = () => null;
  const answer = dispatch(getCurrentCashDrawer()).then((drawer) => drawer !== null, unknown);
  return Promise.race([answer, asyncTimeout(PATIENCE).then(unknown)]);
};

/** The cash sales that wait in this register's queue: the drawer holds their money, and its figures lack them. */
export const fetchUnsentCash =
  (drawer: CashDrawer): Thunk<{ count: number; total: Cents }> =>
  (_, getState) => {
    const isCash = ({ TYPE }: PaymentSource) => TYPE === "CASH";
    const queue = takesOurCash(getState(), drawer) ? getState().offline.tickets : [];
    const sales = queue.map(({ SOURCES }) => SOURCES.filter(isCash)).filter((cash) => cash.length > 0);
    return { count: sales.length, total: sumOf(sales.flat(), ({ AMOUNT }) => AMOUNT) };
  };

/** Opens a new drawer, and shows it. */
export const startDrawer = (AMOUNT: Cents, EMPLOYEE_PIN: Pin) =>
  storeReply(request<CashDrawer>("cashbox/v2", "POST", { AMOUNT, EMPLOYEE_PIN }), (drawer) => (dispatch) => {
    dispatch(addCashbox(drawer));
    dispatch(updateSlice({ cash: { selected: drawer.ID } }));
  });

const changeDrawer =
  (method: Method, path: string, body: object): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const drawer = await whileBound(getState, request<CashDrawer | null>(path, method, body));
    if (drawer) dispatch(updateCashbox(drawer));
  };

/** Also opens a drawer that a bank has made. */
export const setStartingCash = (ID: number, AMOUNT_OPEN: Cents, OPEN_EMPLOYEE_PIN: Pin) =>
  changeDrawer("PATCH", `cashbox/v2/open/${ID}`, { AMOUNT_OPEN, OPEN_EMPLOYEE_PIN });

/** A new event of the drawer, or the correction of one. */
export const saveDrawerEvent = (ID: number, event: CashDrawerEvent | null, body: CashEventBody) =>
  event ? changeDrawer("PATCH", `cashbox/v2/event/${event.ID}`, body) : changeDrawer("POST", `cashbox/v2/${ID}`, body);

export const closeCashDrawer = (
  ID: number,
  body: { AMOUNT: Cents; CASH_REMAINING: Cents; EXPECTED: Cents; EMPLOYEE_PIN: Pin },
) => changeDrawer("PATCH", `cashbox/v2/${ID}`, body);

export const correctClosingCount = (
  ID: number,
  body: { AMOUNT_CLOSE: Cents; CASH_REMAINING: Cents; CLOSE_EMPLOYEE_PIN: Pin },
) => changeDrawer("PATCH", `cashbox/v2/close/${ID}`, body);

export const verifyDrawer = (
  ID: number,
  body: { AMOUNT_VERIFIED: Cents; VERIFY_EMPLOYEE_PIN: Pin; VERIFIED_NOTES: string | null },
) => changeDrawer("PATCH", `cashbox/verify/${ID}`, body);
