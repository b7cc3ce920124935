import { mayBeCharged } from "@/backoffice/cardProcessor";
import { request } from "@/backoffice/request";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { Thunk } from "@/store/reducer";
import { randomSecureString } from "@/values/ids";
import { toDollars } from "@/values/money";
import { changeEntry, noteSale, rememberCard } from "../journal/journal";
import { showNotice } from "../journal/notices";

interface Charge extends Record<string, unknown> {
  AMOUNT: Cents;
}

/** Has the back office make a payment for the sale in checkout, of a card that needs no reader. */
export const makeCardPayment =
  (path: string, body: Charge): Thunk<Promise<ProcessorPaymentIntent>> =>
  async (dispatch, getState) => {
    const { uniqueID } = getState().ticket;
    const intent = { amount: body.AMOUNT, ...(await request<ProcessorPaymentIntent>(path, "POST", body)) };
    await dispatch(rememberCard(intent, uniqueID ?? intent.id));
    return intent;
  };

/**
 * The same where that asks the bank at once. Without the answer nobody knows the payment, nor whether there is one: it is
 * never sent again, and the cashier reads what to check, also after a restart.
 */
export const chargeCard =
  (card: string, path: string, body: Charge): Thunk<Promise<ProcessorPaymentIntent>> =>
  async (dispatch) => {
    const doubt = `charge_${randomSecureString()}`;
    const what = `${card} may have been charged ${toDollars(body.AMOUNT, true)}: the answer got lost.`;
    const notice: [string, string] = ["Card May Be Charged", `${what} Please check that before you charge it again.`];
    await dispatch(noteSale(doubt, { notice }));
    try {
      const intent = await dispatch(makeCardPayment(path, body));
      dispatch(changeEntry(doubt, { notice: null }));
      return intent;
    } catch (failure) {
      if (mayBeCharged(failure)) dispatch(showNotice(doubt));
      else dispatch(changeEntry(doubt, { notice: null }));
      throw failure;
    }
  };
