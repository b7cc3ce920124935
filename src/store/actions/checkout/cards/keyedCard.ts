import { type CardError, createCardToken } from "@/backoffice/cardProcessor";
import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import type { RawCard } from "@/records/checkout";
import type { Thunk } from "@/store/reducer";
import {
  changeSource,
  updateCheckout,
  updateCheckoutCard,
  updateCheckoutIsProcessing,
  updateCheckoutStep,
} from "@/store/slices/checkout";
import { ignore } from "@/values/ignore";
import { asksTipsFirst } from "../tips/tips";
import { cancelIntent } from "./cancelCard";
import { chargeCard, makeCardPayment } from "./chargeCard";
import { addPaymentToVault, removeFromVault } from "./vault";

// A card that is typed in. Its digits pass through here, and stay in neither the store nor a log.

/** Whether the cashier has left the step meanwhile: what comes then must not land on the next tender. */
type IsLeft = () => boolean;

/**
 * Makes the tender being taken a payment with this card, and goes on to the tip, or to the error step. Resolves with what
 * the processor has against the digits, if anything.
 */
export const chargeKeyedCard =
  (card: RawCard, zipcode: string, isLeft: IsLeft): Thunk<Promise<CardError | null>> =>
  async (dispatch, getState) => {
    const { checkout, shop } = getState();
    const AMOUNT = checkout.source.AMOUNT ?? 0;
    dispatch(updateCheckoutIsProcessing(true));
    try {
      const { token, error } = await createCardToken(card);
      if (isLeft()) return null;
      if (error) return error;
      const body = { AMOUNT, ZIPCODE: zipcode || null, LOCATION_ID: shop.location?.ID, CARD: { token: token.id } };
      // A tip that came first is in the amount: the bank can be asked at once.
      const isTipped = asksTipsFirst(getState());
      const intent = await dispatch(
        isTipped
          ? chargeCard("A keyed card", "terminal/checkout/manual/confirm", body)
          : makeCardPayment("terminal/checkout/manual", body),
      );
      if (isLeft()) dispatch(cancelIntent(intent)).catch(ignore);
      else {
        dispatch(updateCheckoutCard(intent));
        dispatch(updateCheckout({ isProcessing: false, step: "TIP" }));
      }
    } catch (failure) {
      const message = (failure as { error?: { raw?: { message?: unknown } } } | null)?.error?.raw?.message;
      const errorCode = typeof message === "string" ? message : null;
      logBreadcrumb("MANUAL_CHARGE_FAILURE", { errorCode });
      if (!isLeft()) dispatch(updateCheckout({ errorCode, error: failure, isProcessing: false, step: "ERROR" }));
    } finally {
      if (!isLeft()) dispatch(updateCheckoutIsProcessing(false));
    }
    return null;
  };

/** The same without a connection: the card waits in the vault. Resolves with why it can't, if the vault hasn't said so. */
export const vaultKeyedCard =
  (card: RawCard, isLeft: IsLeft): Thunk<Promise<CardError | null>> =>
  async (dispatch) => {
    try {
      const CONTENT = await dispatch(addPaymentToVault(card));
      if (isLeft()) removeFromVault(CONTENT).catch(ignore);
      else {
        dispatch(changeSource({ TYPE: "OFFLINE_CARD", CONTENT }));
        dispatch(updateCheckoutStep("TIP"));
      }
      return null;
    } catch (failure) {
      if (failure === "PAYMENT_INVALID") return null;
      logException("POS_OFFLINE_VAULT_FAILURE", failure, LOG_SEVERITY.fatal);
      return { message: "The card could not be stored on this device. Please take another kind of payment." };
    }
  };
