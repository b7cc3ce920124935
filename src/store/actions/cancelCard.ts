import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import type { Thunk } from "../reducer";
import { type CheckoutStepKey, updateCheckoutStripePaymentIntent } from "../slices/checkout";
import { updateOfflinePaymentIntents } from "../slices/offline";
import { updateReaderDisplay } from "./readerDisplay";

/** Takes a card payment back, and frees the internet reader. Nobody waits for it. */
export const cancelCardPayment =
  (intent: ProcessorPaymentIntent): Thunk =>
  (dispatch, getState) => {
    const { shop, checkout } = getState();
    logBreadcrumb("CANCEL_CARD_PAYMENT", { STRIPE_PI: intent });
    const body = { LOCATION_ID: shop.location?.ID, INTENT: intent.id };
    request("terminal/cancel", "POST", body).catch((failure) => {
      const extra = { stripePaymentIntent: intent, location: shop.location };
      logException("ERROR_CANCEL_PAYMENT_INTENT", failure, LOG_SEVERITY.error, extra);
      const { paymentIntents = [] } = getState().offline;
      const isKept = paymentIntents.some(({ id }) => id === intent.id);
      if (checkout.offline && !isKept) dispatch(updateOfflinePaymentIntents([...paymentIntents, intent]));
    });

    if (shop.deviceSettings.PRE_CHECKOUT_READER_DISPLAY === "1") dispatch(updateReaderDisplay());
    else {
      const reader = deviceSetting(shop.deviceSettings, "WIFI_READER");
      if (reader) request(`terminal/reader/${reader}/cancel`, "POST", {}).catch(() => {});
    }
  };

/** Tries again for the payments that could not be taken back without a connection. */
export const cancelOfflinePaymentIntents = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { paymentIntents = [] } = getState().offline;
  for (const intent of paymentIntents) dispatch(cancelCardPayment(intent));
  dispatch(updateOfflinePaymentIntents([]));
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
export const reverseAllSources = (): Thunk<Promise<void>> => async (_, getState) => {
  const { ticket, checkout, shop } = getState();
  for (const { INTENT } of ticket.sources) {
    if (!INTENT) continue;
    await request("terminal/cancel", "POST", { LOCATION_ID: shop.location?.ID, INTENT: INTENT.id }).catch((failure) =>
      logException("POS_CANCEL_PAYMENT_INTENT_FAILURE", failure, LOG_SEVERITY.fatal, {
        TICKET: ticket,
        CHECKOUT: checkout,
      }),
    );
  }
};
