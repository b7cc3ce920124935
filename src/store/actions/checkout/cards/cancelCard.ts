import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal, isSignedOut } from "@/backoffice/transport";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { deviceSetting } from "@/records/settings";
import { updateReaderDisplay } from "@/store/actions/devices/readerDisplay";
import { cancelWifiReaderAction } from "@/store/actions/devices/readers";
import { remove } from "@/store/changeList";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { forgetCards, updateOfflinePaymentIntents } from "@/store/slices/offline";
import { tellCashier } from "@/store/tellCashier";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { cardsOf, describeCard } from "../journal/ownPayments";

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

    if (deviceSetting(shop.deviceSettings, "PRE_CHECKOUT_READER_DISPLAY") === "1") dispatch(updateReaderDisplay());
    else dispatch(cancelWifiReaderAction()).catch(ignore);
  };

/** How a card payment has ended: "succeeded" when it had been captured before it could be cancelled. */
type End = "canceled" | "succeeded";

/** How long a cancellation waits that got no answer, and one that was refused. After the last refusal it is given up. */
const PAUSE = 2500;
const PAUSES_AFTER_REFUSAL = [2500, 10_000, 30_000];

interface Cancellation {
  underWay?: Promise<End>;
  next?: ReturnType<typeof setTimeout>;
  refusals: number;
}
const cancellations = perStore(() => new Map<string, Cancellation>());

/**
 * Cancels a payment at the back office, and leaves the reader alone: the next card may be asked for already. Fails as
 * the request does, but the customer's money is still held then: it stays on the device, and is tried again.
 */
export const cancelIntent =
  (intent: ProcessorPaymentIntent): Thunk<Promise<End>> =>
  (dispatch, getState) => {
    const { id } = intent;
    const cancellation = cancellations(getState).get(id) ?? { refusals: 0 };
    cancellations(getState).set(id, cancellation);
    clearTimeout(cancellation.next);
    dispatch(keepCancellation(intent));

    const kept = () => getState().offline.paymentIntents;
    const letGo = () => {
      cancellations(getState).delete(id);
      dispatch(updateOfflinePaymentIntents(remove(kept(), (held) => held.id === id)));
    };
    const tryAgain = () => {
      if (kept().some((held) => held.id === id)) dispatch(cancelIntent(intent)).catch(ignore);
    };
    cancellation.underWay ??= whileBound(getState, sendCancellation(id, getState().shop.location?.ID)).then(
      (end) => {
        letGo();
        return end;
      },
      (failure) => {
        cancellation.underWay = undefined;
        if (isRefusal(failure) && !isSignedOut(failure)) {
          const pause = PAUSES_AFTER_REFUSAL[cancellation.refusals++];
          if (pause) cancellation.next = setTimeout(tryAgain, pause);
          else {
            letGo();
            const text = `The back office won't cancel ${describeCard(intent)}.`;
            tellCashier("Card Payment Not Cancelled", `${text} The money may stay held on the card for some days.`);
          }
        } else if (keepsTrying(getState())) cancellation.next = setTimeout(tryAgain, PAUSE);
        throw failure;
      },
    );
    return cancellation.underWay;
  };

/** A register that is offline waits until its socket is back. A kiosk has none to tell it. */
export const keepsTrying = ({ hardware, auth }: RootState): boolean => hardware.connected || Boolean(auth.kiosk);

/** Before it is sent: the app may end while the request hangs. */
const keepCancellation =
  ({ id, amount }: ProcessorPaymentIntent): Thunk =>
  (dispatch, getState) => {
    const { paymentIntents: kept } = getState().offline;
    if (!kept.some((held) => held.id === id)) dispatch(updateOfflinePaymentIntents([...kept, { id, amount }]));
    dispatch(forgetCards([id]));
  };

/** Of a payment that can still take money from a card, or holds some. */
const GOES_ON = ["requires_payment_method", "payment_failed", "requires_confirmation", "requires_capture"];

async function sendCancellation(INTENT: string, LOCATION_ID?: number): Promise<End> {
  try {
    await request("terminal/cancel", "POST", { LOCATION_ID, INTENT });
    return "canceled";
  } catch (failure) {
    if (!isRefusal(failure)) throw failure;
    const intent = await request<ProcessorPaymentIntent>(`stripe/payment/${INTENT}`).catch(() => null);
    if (!intent?.status || GOES_ON.includes(intent.status)) throw failure;
    return intent.status === "canceled" ? "canceled" : "succeeded";
  }
}

/** Tries again now for the payments that could not be taken back. */
export const cancelOfflinePaymentIntents = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  for (const intent of getState().offline.paymentIntents) dispatch(cancelIntent(intent)).catch(ignore);
};

/** Takes back the card payments of all recorded tenders, one after the other. The tenders stay recorded. */
export const reverseAllSources = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { ticket: TICKET, checkout: CHECKOUT } = getState();
  const cards = cardsOf(TICKET.sources).filter(({ status }) => status !== "canceled");
  for (const card of cards) dispatch(keepCancellation(card));
  for (const card of cards) {
    await dispatch(cancelIntent(card)).catch((failure) =>
      logException("POS_CANCEL_PAYMENT_INTENT_FAILURE", failure, LOG_SEVERITY.fatal, { TICKET, CHECKOUT }),
    );
  }
};
