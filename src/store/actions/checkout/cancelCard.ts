import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import type { Thunk } from "@/store/reducer";
import {
  type CheckoutStepKey,
  updateCheckoutIsProcessing,
  updateCheckoutSource,
  updateCheckoutStripePaymentIntent,
} from "@/store/slices/checkout";
import { updateOfflinePaymentIntents } from "@/store/slices/offline";
import { ignore } from "@/values/ignore";
import { removeCheckoutProcessingFee } from "../cart/fees";
import { updateReaderDisplay } from "../devices/readerDisplay";
import { updateCheckoutItems } from "./checkout";

/** Takes a card payment back, and frees the internet reader. Nobody waits for it. */
export const cancelCardPayment =
  (intent: ProcessorPaymentIntent): Thunk =>
  (dispatch, getState) => {
    const { shop } = getState();
    logBreadcrumb("CANCEL_CARD_PAYMENT", { STRIPE_PI: intent });
    dispatch(cancelIntent(intent)).catch((failure) => {
      const extra = { stripePaymentIntent: intent, location: shop.location };
      logException("ERROR_CANCEL_PAYMENT_INTENT", failure, LOG_SEVERITY.error, extra);
    });

    if (shop.deviceSettings.PRE_CHECKOUT_READER_DISPLAY === "1") dispatch(updateReaderDisplay());
    else {
      const reader = deviceSetting(shop.deviceSettings, "WIFI_READER");
      if (reader) request(`terminal/reader/${reader}/cancel`, "POST", {}).catch(ignore);
    }
  };

/** How long a cancellation that got no answer waits for its next attempt. */
const PAUSE = 2500;

/**
 * Cancels a payment at the back office, and leaves the reader alone: the next card may be asked for already. Fails as
 * the request does, but what got no answer is tried again: the customer's money may still be held.
 */
export const cancelIntent =
  (intent: ProcessorPaymentIntent): Thunk<Promise<unknown>> =>
  (dispatch, getState) => {
    const { shop, checkout } = getState();
    const keep = () => {
      const { paymentIntents = [] } = getState().offline;
      const isKept = paymentIntents.some(({ id }) => id === intent.id);
      if (!isKept) dispatch(updateOfflinePaymentIntents([...paymentIntents, intent]));
    };
    const keepTrying = () => {
      keep(); // until there is a connection again
      if (getState().hardware.connected) dispatch(cancelOfflinePaymentIntents());
    };
    return request("terminal/cancel", "POST", { LOCATION_ID: shop.location?.ID, INTENT: intent.id }).catch(
      (failure) => {
        if (checkout.offline) keep();
        else if (!isRefusal(failure)) setTimeout(keepTrying, PAUSE);
        throw failure;
      },
    );
  };

/** Tries again for the payments that could not be taken back. */
export const cancelOfflinePaymentIntents = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { paymentIntents = [] } = getState().offline;
  for (const intent of paymentIntents) dispatch(cancelIntent(intent)).catch(ignore); // then it is kept again
  dispatch(updateOfflinePaymentIntents([]));
};

/**
 * Gives the tender being taken up: what it added to the sale goes, its tip, its fee and its card payment, and another can
 * be chosen for the amount that is left.
 */
export const undoTender = (): Thunk => (dispatch, getState) => {
  const { source, items, stripePaymentIntent } = getState().checkout;
  if (stripePaymentIntent) dispatch(cancelCardPayment(stripePaymentIntent));
  dispatch(updateCheckoutStripePaymentIntent(null));
  const tip = items.find(({ ID }) => ID === source.TIP_ID);
  if (tip) dispatch(updateCheckoutItems(items.filter((line) => line !== tip)));
  dispatch(
    updateCheckoutSource({
      ...source,
      ...(tip && { AMOUNT: (source.AMOUNT ?? 0) - tip.AMOUNT, AMOUNT_TIP: 0, TIP_ID: null }),
      ITEMS: source.ITEMS.filter(({ ID }) => ID !== source.TIP_ID),
      INTENT: null,
      CONTENT: null,
    }),
  );
  dispatch(removeCheckoutProcessingFee());
  dispatch(updateCheckoutIsProcessing(false));
};

const TAKES_CARD: CheckoutStepKey[] = ["CARD", "MANUAL_CARD", "TIP"];

/**
 * Takes back a card payment that was given up before the back office had made it: watches for it for 12 seconds, or
 * until the next card payment begins, since that one is wanted.
 */
export const delayedCancel = (): Thunk => (dispatch, getState) => {
  let { step } = getState().checkout;
  const stop = () => {
    clearInterval(watch);
    clearTimeout(end);
    unsubscribe?.();
  };
  const watch = setInterval(() => {
    const { stripePaymentIntent } = getState().checkout;
    if (!stripePaymentIntent) return;
    stop();
    dispatch(updateCheckoutStripePaymentIntent(null));
    dispatch(cancelCardPayment(stripePaymentIntent));
  }, 1000);
  const end = setTimeout(stop, 12_000);
  const unsubscribe = getStore()?.subscribe(() => {
    const { step: now } = getState().checkout;
    if (now !== step && TAKES_CARD.includes(now)) stop();
    step = now;
  });
};

/** Takes back the card payments of all recorded tenders, one after the other. The tenders stay recorded. */
export const reverseAllSources = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { ticket: TICKET, checkout: CHECKOUT } = getState();
  for (const { INTENT } of TICKET.sources) {
    if (!INTENT || INTENT.status === "canceled") continue;
    await dispatch(cancelIntent(INTENT)).catch((failure) =>
      logException("POS_CANCEL_PAYMENT_INTENT_FAILURE", failure, LOG_SEVERITY.fatal, { TICKET, CHECKOUT }),
    );
  }
};
