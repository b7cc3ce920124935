import { removeCheckoutProcessingFee } from "@/store/actions/cart/fees";
import { fetchOpenTips } from "@/store/actions/cart/totals";
import type { Thunk } from "@/store/reducer";
import { changeSource, updateCheckout } from "@/store/slices/checkout";
import { ignore } from "@/values/ignore";
import { cancelCardPayment } from "../cards/cancelCard";
import { removeFromVault } from "../cards/vault";
import { updateCheckoutItems } from "../checkout";
import { dropGiftCard } from "../giftCards";

/**
 * Gives the tender being taken up: what it added to the sale goes, its tip, its fee and its card payment, and another can
 * be chosen for the amount that is left.
 */
export const undoTender = (): Thunk => (dispatch, getState) => {
  const { source, items, stripePaymentIntent } = getState().checkout;
  if (stripePaymentIntent) dispatch(cancelCardPayment(stripePaymentIntent));
  dispatch(updateCheckout({ stripePaymentIntent: null, isProcessing: false }));
  const tip = items.find(({ ID }) => ID === source.TIP_ID);
  if (tip) dispatch(updateCheckoutItems(items.filter((line) => line !== tip)));
  const AMOUNT = (source.AMOUNT ?? 0) - (tip?.AMOUNT ?? 0);
  dispatch(
    changeSource({
      // The tip had taken the place of a gratuity.
      ...(tip && { AMOUNT, AMOUNT_TIP: Math.min(dispatch(fetchOpenTips()), AMOUNT), TIP_ID: null }),
      TYPE: source.TYPE === "OFFLINE_CARD" ? null : source.TYPE, // or the sale would have to be queued
      ITEMS: source.ITEMS.filter(({ ID }) => ID !== source.TIP_ID),
      INTENT: null,
      CONTENT: null,
    }),
  );
  if (source.TYPE === "E_GIFT_CARD") dispatch(dropGiftCard());
  if (source.TYPE === "OFFLINE_CARD") removeFromVault(String(source.CONTENT)).catch(ignore);
  dispatch(removeCheckoutProcessingFee());
};
