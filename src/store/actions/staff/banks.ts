// The store banks. Whatever the back office answers about one goes into its row of the list.
import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import type { Method } from "@/backoffice/transport";
import { type Cents, FIRST_CURSOR } from "@/records/common";
import type { CashDrawerEvent, StoreBank } from "@/records/staff";
import { type Thunk, updateSlice } from "@/store/reducer";
import { addBank, updateBank, updateBankData } from "@/store/slices/bank";
import { storeReply, whileBound } from "@/store/whileBound";
import type { CashEventBody } from "./cash";

export const loadStoreBanksData = () =>
  storeReply(listOf(request<StoreBank[]>(`storebanks/v2/bulk/${FIRST_CURSOR}`)), updateBankData);

/** Opens a new bank, and shows it. */
export const startBank = (TEMPLATE_ID: number) =>
  storeReply(request<StoreBank>("storebanks/", "POST", { TEMPLATE_ID }), (bank) => (dispatch) => {
    dispatch(addBank(bank));
    dispatch(updateSlice({ bank: { selected: bank.ID } }));
  });

const askAboutBank =
  (method: Method, path: string, body?: object): Thunk<Promise<StoreBank>> =>
  async (dispatch, getState) => {
    const bank = await whileBound(getState, request<StoreBank>(path, method, body));
    if (bank) dispatch(updateBank(bank));
    return bank;
  };

export const loadStoreBank = (ID: number) => askAboutBank("GET", `storebanks/${ID}`);

/** A new event of the bank, or the correction of one. */
export const saveBankEvent = (ID: number, event: CashDrawerEvent | null, body: CashEventBody) =>
  askAboutBank(event ? "PATCH" : "POST", `storebanks/v2/event/${event ? event.ID : ID}`, body);

export const closeStoreBank = (ID: number) => askAboutBank("PATCH", `storebanks/v2/${ID}`);

export const saveDeposit = (ID: number, AMOUNT_DEPOSIT: Cents, EMPLOYEE_PIN: string | null) =>
  askAboutBank("POST", `storebanks/v2/deposit/${ID}`, { AMOUNT_DEPOSIT, EMPLOYEE_PIN });
