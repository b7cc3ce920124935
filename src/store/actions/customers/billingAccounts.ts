import { deleteAccount, fetchAccount, fetchAccounts } from "@/backoffice/billing";
import type { BillingAccount } from "@/records/customers";
import { hasId } from "@/store/changeList";
import { reconcileFields } from "@/store/reconcile";
import type { Thunk } from "@/store/reducer";
import { addBillingAccount, archiveBillingAccount, updateBilling, updateBillingSync } from "@/store/slices/billing";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";

/** Reads an account and stores it. What events have changed meanwhile is newer than the reply. */
export const loadBillingAccount =
  ({ ID, UNIQUE_ID }: Pick<BillingAccount, "ID" | "UNIQUE_ID">): Thunk<Promise<BillingAccount>> =>
  async (dispatch, getState) => {
    const held = () => getState().billing.data.find(hasId(ID));
    const before = held();
    const loaded = await whileBound(getState, fetchAccount(UNIQUE_ID));
    const now = held();
    dispatch(addBillingAccount(before && now ? reconcileFields(before, now, loaded) : loaded));
    return loaded;
  };

/** After an account was changed from here: its card and the list of accounts follow. Nobody waits for them. */
export const refreshBillingAccount =
  (account: BillingAccount): Thunk =>
  (dispatch) => {
    dispatch(loadBillingAccount(account)).catch(ignore); // its event tells the same
    dispatch(updateBillingSync());
  };

/** Nothing can be put on the account afterwards. */
export const closeBillingAccount =
  (account: BillingAccount): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await deleteAccount(account).catch(async (failure) => {
      // It may be gone all the same: only the answer was lost, or another device was first.
      if ((await fetchAccounts()).some(hasId(account.ID))) throw failure;
    });
    dispatch(archiveBillingAccount(account));
    if (getState().billing.selected === account.ID) dispatch(updateBilling({ selected: null, card: null }));
    dispatch(updateBillingSync());
  };
