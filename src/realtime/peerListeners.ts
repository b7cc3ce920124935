import type { UnknownAction } from "@reduxjs/toolkit";
import { logBreadcrumb } from "@/backoffice/log";
import { COMPANION_PORT } from "@/devices/peer/announceRegister";
import { createPeerServer, setupPeerListener } from "@/devices/peer/PeerServer";
import type { Patron } from "@/records/customers";
import type { Fundraiser } from "@/records/menu";
import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";
import { fetchShownCart, fetchShownTotals } from "@/store/actions/cart/totals";
import { updateCheckoutPatron } from "@/store/actions/checkout/checkout";
import { type Claim, donate, isClaim, takeClaim, takePhone, takeTip } from "@/store/actions/checkout/customerAnswers";
import { cleanCheckout } from "@/store/actions/checkout/finish/endSale";
import { leaveCheckout } from "@/store/actions/checkout/journal/leaveCheckout";
import { undoTender } from "@/store/actions/checkout/journal/undoTender";
import { isUntouched, takeReward } from "@/store/actions/checkout/rewards";
import { isAtCheckout, sendDisplay } from "@/store/actions/devices/display";
import { cancelWifiReaderAction } from "@/store/actions/devices/readers";
import type { Thunk } from "@/store/reducer";
import { updateCheckoutCoupon, updateCheckoutStep } from "@/store/slices/checkout";
import { updateGiftCardBarcode } from "@/store/slices/hardware";
import { updateOpenSavedTickets } from "@/store/slices/register";
import { tellCompanion } from "@/store/tellCompanion";
import { ignore } from "@/values/ignore";
import { toCents } from "./toCents";

/** Shows a message at the register. */
type Tell = (title: string, message: string) => void;

/** Listens for the companion, from now until the app ends. */
export function openPeerLink(tell: Tell): void {
  const { dispatch } = getStore()!;
  const listeners = Object.entries(listAnswers(tell)).map(([key, action]) =>
    setupPeerListener(key, (value) => dispatch(action(value as never) as UnknownAction)),
  );
  createPeerServer({ port: COMPANION_PORT, listeners });
}

/** Everything that the companion sends by itself, and the action it starts. Screens subscribe to what else they need. */
const listAnswers = (tell: Tell) =>
  ({
    refresh,
    race: (): Thunk => () => tell("Reader Issues", READER_ISSUES),
    tip: (tip: unknown) => takeTip(toCents(tip)),
    fundraiser: ({ fundraiser, amount }: { fundraiser: Fundraiser; amount: unknown }) =>
      donate(fundraiser, amount === ROUND_UP ? undefined : toCents(amount)),
    payment_cancel: () => cancelPayment(tell),
    claimed: claim,
    leave,
    loyalty: chooseReward,
    patron: (phone: string | null) => takePhone(phone ?? null),
    gift: (code: unknown) => updateGiftCardBarcode(String(code)),
    coupon: updateCheckoutCoupon,
  }) satisfies Record<string, (value: never) => Thunk<unknown> | UnknownAction>;

const ROUND_UP = -1;

const READER_ISSUES = [
  "It seems the reader has entered into an unhealthy state and requires a restart.",
  "Please restart the reader, and if this issue persists after the restart please call Tavero support.",
].join(" ");

/** It has just connected, or lost track. */
const refresh = (): Thunk => (dispatch, getState) => {
  const { checkout } = getState();
  const isPaying = isAtCheckout();
  tellCompanion("refresh", {
    step: isPaying ? checkout.step : null,
    payment: isPaying ? checkout.source.CONTENT : null,
    cart: dispatch(fetchShownCart()),
    patron: checkout.patron,
    total: dispatch(fetchShownTotals()),
  });
  dispatch(sendDisplay(isPaying ? "checkout" : "cart"));
};

/** The customer has pressed "Cancel" on the reader. A payment that went through, or is about to, stays. */
const cancelPayment =
  (tell: Tell): Thunk =>
  (dispatch, getState) => {
    const { step, isProcessing, stripePaymentIntent } = getState().checkout;
    if (step !== "CARD" || isProcessing) return;
    logBreadcrumb("GO_BACK_CARD", { stripePaymentIntent });
    dispatch(undoTender());
    dispatch(updateCheckoutStep("PAYMENT"));
    tell("Payment Cancelled", "Payment has been cancelled by the Card Reader");
  };

/** Anybody on the network can connect: only which reward it is counts, not what the packet says it costs and gives. */
const chooseReward =
  (reward: { rule: string } | null): Thunk =>
  (dispatch, getState) => {
    const wanted = reward && JSON.parse(reward.rule).ID;
    const rule = getState().shop.redeemRules.find(({ ID }) => ID === wanted);
    if (rule) dispatch(takeReward(rule)).catch(ignore);
  };

const claim =
  (patron: Patron & Claim): Thunk =>
  (dispatch, getState) => {
    const { ticket, patron: held } = getState().checkout;
    if (!ticket) return; // the next sale may be another customer's
    if (!isClaim(patron) || !canBeShown(patron)) throw new Error("Not a claim");
    const known = held?.ACCOUNT_ID === patron.ACCOUNT_ID ? held : { FULL_NAME: patron.ACCOUNT_NAME };
    dispatch(updateCheckoutPatron({ ...known, ...patron }));
    dispatch(takeClaim(patron));
  };

/** The receipt step draws these. */
const canBeShown = ({ FULL_NAME, EMAIL, SUBSCRIPTIONS }: Patron) =>
  [FULL_NAME, EMAIL].every((text) => typeof (text ?? "") === "string") && (SUBSCRIPTIONS ?? []).every(Boolean);

/** The customer has finished. A sale that is half paid, or that the kitchen cooks already, is the cashier's to leave. */
const leave = (): Thunk => (dispatch, getState) => {
  const { checkout, shop } = getState();
  const isQueued = checkout.step === "OFFLINE_CONFIRM";
  const isFinished = checkout.ticket || isQueued;
  const canLeave = isFinished || (isAtCheckout() && !checkout.isFiredTicket && dispatch(isUntouched()));
  if (!canLeave) return;
  if (deviceSetting(shop.deviceSettings, "NEW_ORDER_TO_SAVED_TICKET") === "1") dispatch(updateOpenSavedTickets(true));
  if (isQueued) dispatch(cleanCheckout()); // which a receipt has done when it showed
  dispatch(leaveCheckout());
  dispatch(cancelWifiReaderAction()).catch(ignore);
};
