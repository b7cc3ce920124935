import type { BillingAccount, BillingPayment } from "@/records/customers";
import { change, changerOf, hasId, replace, upsert, without } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState, type Section } from "../listSlice";

/** The house accounts. */
interface BillingState extends ListSliceState<BillingAccount> {
  /** The side list's sections; `data` keeps the accounts flat. */
  listData: Section<BillingAccount>[];
  /** What stands open on the screen besides an account. */
  card: number | string | null;
  /** Each new value makes the side list load afresh. */
  sync: number;
}

const { changes, sets, merges, reducer } = defineSlice<BillingState>({
  ...emptyList,
  listData: [],
  card: null,
  sync: 0,
});

export const updateBilling = merges("UPDATE_BILLING");
export const updateBillingData = sets("data", "UPDATE_BILLING_DATA");
export const updateBillingSelected = sets("selected", "UPDATE_BILLING_SELECTED");
export const updateBillingCard = sets("card", "UPDATE_BILLING_CARD");
export const updateBillingSync = changes("UPDATE_BILLING_SYNC", ({ sync }) => ({ sync: sync + 1 }));

const changeAccounts = changerOf((state) => state.billing.data, updateBillingData);

/** In the place of the one with its `ID`, if that is held. */
export const addBillingAccount = changeAccounts(upsert<BillingAccount>);
export const updateBillingAccount = changeAccounts(replace<BillingAccount>);
export const archiveBillingAccount = changeAccounts(without<BillingAccount>);

/** Takes the tickets that a payment covers off its account. What is owed comes from the back office. */
export const billPaid = changeAccounts((accounts, payment: BillingPayment) => {
  const paid = new Set(payment.TICKETS?.map(({ ID }) => ID));
  return change(accounts, hasId(payment.BILLING_ACCOUNT_ID), (account) => ({
    ...account,
    TICKETS: (account.TICKETS ?? []).filter(({ ID }) => !paid.has(ID)),
    PAYMENTS: upsert(account.PAYMENTS ?? [], payment),
  }));
});

export default reducer();
