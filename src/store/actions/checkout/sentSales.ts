import { lookUpTicket } from "@/backoffice/lookUp";
import type { TicketRecord } from "@/records/tickets";
import { remove } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { updateOffline } from "@/store/slices/offline";
import { tellCashier } from "@/store/tellCashier";
import { whileBound } from "@/store/whileBound";
import { toDollars } from "@/values/money";
import { isQueued } from "../tickets/soldTickets";

// Checkout isn't saved. When the app is closed while a sale is being paid, the register comes back empty, and its cashier
// would charge the customer again. So a sale lies on the device from its sending, to be paid or to be cooked, until the
// cashier has seen its end.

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

/** Whenever the line is back: says what became of the sales that the app was closed over. Never rejects. */
export const tellSentSales = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const asked = watched(getState);
  for (const { UNIQUE_ID } of getState().offline.sentSales.filter((sale) => !asked.has(sale.UNIQUE_ID))) {
    asked.add(UNIQUE_ID);
    try {
      const found = await whileBound(getState, lookUpTicket(UNIQUE_ID));
      dispatch(forget((id) => id === UNIQUE_ID));
      if (found && !isQueued(getState().offline.tickets, found)) tellEnd(found);
    } catch {
      asked.delete(UNIQUE_ID); // nobody knows yet
    }
  }
};

function tellEnd({ ITEMS, PAYMENT_INTENT, TICKET_NUMBER, FROM_CHECKOUT }: TicketRecord): void {
  const order = `order #${TICKET_NUMBER} of ${toDollars(PAYMENT_INTENT.TOTAL, true)}`;
  const start = `The app was closed while ${order} was being paid.`;
  if (ITEMS.every(({ DATE_PAYED }) => DATE_PAYED)) {
    tellCashier("Order Is Paid", `${start} It is paid: don't charge it again.`);
  } else if (FROM_CHECKOUT) {
    // The saved tickets don't show it.
    tellCashier("Order Is Not Paid", `${start} The kitchen has it, but it is not paid: pay it off in "Transactions".`);
  }
}
