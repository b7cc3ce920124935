import { lookUpTicket } from "@/backoffice/lookUp";
import { remove } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { updateOffline } from "@/store/slices/offline";
import { tellCashier } from "@/store/tellCashier";
import { whileBound } from "@/store/whileBound";
import { toDollars } from "@/values/money";

// Checkout isn't saved. When the app is closed while a sale is being paid, the register comes back empty, and its cashier
// would charge the customer again. So a sale lies on the device from its sending until the cashier has seen its end.

/** The `UNIQUE_ID`s of those that were sent since the app started, or are being looked up. */
const watched = perStore(() => new Set<string>());

const forget =
  (isOver: (UNIQUE_ID: string) => boolean): Thunk =>
  (dispatch, getState) => {
    const { sentSales } = getState().offline;
    const left = remove(sentSales, ({ UNIQUE_ID }) => isOver(UNIQUE_ID));
    if (left !== sentSales) dispatch(updateOffline({ sentSales: left }));
  };

export const rememberSentSale =
  (UNIQUE_ID: string): Thunk =>
  (dispatch, getState) => {
    watched(getState).add(UNIQUE_ID);
    const { sentSales } = getState().offline;
    if (sentSales.some((sale) => sale.UNIQUE_ID === UNIQUE_ID)) return;
    dispatch(updateOffline({ sentSales: [...sentSales, { UNIQUE_ID }] }));
  };

/** The cashier has seen how the sale in checkout has ended. */
export const forgetSentSales = (): Thunk => (dispatch, getState) =>
  dispatch(forget((UNIQUE_ID) => watched(getState).has(UNIQUE_ID)));

/** Whenever the line is back: of the sales that the app was closed over, says which are paid. Never rejects. */
export const tellSentSales = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const asked = watched(getState);
  for (const { UNIQUE_ID } of getState().offline.sentSales.filter((sale) => !asked.has(sale.UNIQUE_ID))) {
    asked.add(UNIQUE_ID);
    try {
      const found = await whileBound(getState, lookUpTicket(UNIQUE_ID));
      dispatch(forget((id) => id === UNIQUE_ID));
      if (!found?.ITEMS?.length || found.ITEMS.some(({ DATE_PAYED }) => !DATE_PAYED)) continue;
      const order = `order #${found.TICKET_NUMBER} of ${toDollars(found.PAYMENT_INTENT.TOTAL, true)}`;
      tellCashier(
        "Order Is Paid",
        `The app was closed while ${order} was being paid. It is paid: don't charge it again.`,
      );
    } catch {
      asked.delete(UNIQUE_ID); // nobody knows yet
    }
  }
};
