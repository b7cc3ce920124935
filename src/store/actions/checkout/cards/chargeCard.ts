import { isDeclined } from "@/backoffice/cardProcessor";
import { request } from "@/backoffice/request";
import { isRefusal, isSignedOut } from "@/backoffice/transport";
import type { CardCharge, JournalEntry, ProcessorPaymentIntent } from "@/records/checkout";
import type { Thunk } from "@/store/reducer";
import { randomSecureString } from "@/values/ids";
import { asyncTimeout } from "@/values/wait";
import { changeEntry, noteSale, rememberCard } from "../journal/journal";

/**
 * Has the back office charge or hold a card, as one payment of this sale. The request lies on the device before it leaves.
 * Without an answer it is sent once more under its key, and then fails; `settleCharge` finds the payment later.
 */
export const chargeCard =
  (
    uniqueID: string,
    path: string,
    body: CardCharge["body"],
    about: Pick<JournalEntry, "account"> = {},
  ): Thunk<Promise<ProcessorPaymentIntent>> =>
  async (dispatch) => {
    const charge = { key: randomSecureString(), path, body };
    await dispatch(noteSale(uniqueID, ({ charges = [] }) => ({ ...about, charges: [...charges, charge] })));
    const intent = await dispatch(settleCharge(uniqueID, charge)).catch(async (failure) => {
      if (isRefusal(failure)) throw failure;
      await asyncTimeout(1000);
      return dispatch(settleCharge(uniqueID, charge, false));
    });
    await dispatch(rememberCard(intent, uniqueID));
    return intent;
  };

/**
 * Gives the payment that the request makes, or has made before. The journal then holds that in place of the request. A
 * refusal ends it. Where an answer was lost before, only the bank's does: after any other the card may still be charged, and
 * `settleSales` asks again.
 */
export const settleCharge =
  (uniqueID: string, { key, path, body }: CardCharge, isRefusalFinal = true): Thunk<Promise<ProcessorPaymentIntent>> =>
  async (dispatch) => {
    const forget = (card?: ProcessorPaymentIntent) =>
      dispatch(
        changeEntry(uniqueID, ({ charges = [], cards = [] }) => ({
          charges: charges.filter((charge) => charge.key !== key),
          cards: card ? [...cards, { id: card.id, amount: card.amount }] : cards,
        })),
      );
    try {
      const intent = await request<ProcessorPaymentIntent>(path, "POST", body, { key });
      forget(intent);
      return intent;
    } catch (failure) {
      if (isDeclined(failure) || (isRefusalFinal && isRefusal(failure) && !isSignedOut(failure))) forget();
      throw failure;
    }
  };
