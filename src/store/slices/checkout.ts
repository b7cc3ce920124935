import { createAction } from "@reduxjs/toolkit";
import type { PaymentSource, ProcessorPaymentIntent } from "@/records/checkout";
import type { GiftCardRecord, Patron } from "@/records/customers";
import type { RedeemRule } from "@/records/menu";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** The screens of checkout. `step` names the one that shows. */
export type CheckoutStepKey =
  | "TYPE"
  | "PAYMENT"
  | "SPLIT"
  | "BILLING"
  | "LOYALTY"
  | "CASH"
  | "CARD"
  | "MANUAL_CARD"
  | "GIFT_CARD"
  | "OTHER"
  | "TIP"
  | "CUSTOM_TIP"
  | "ERROR"
  | "PROCESSING"
  | "RECEIPT"
  | "OFFLINE_CONFIRM"
  | "GIFTCARD_TIP"
  | "SIGNATURE";

/**
 * The payment under way. What has been paid already stands in the `ticket` slice, among its `sources`. The customer
 * display receives it as it is: its field names are a wire format.
 */
export interface CheckoutState {
  step: CheckoutStepKey;
  /** For the step that shows: the card step keeps its red texts there. */
  stepParams: { errorTitle?: string; errorMessage?: string } | null;
  patron: Patron | null;
  /** The tender being taken. */
  source: PaymentSource;
  /** How the payment is split; null while it is paid at once. */
  splitType: "AMOUNT" | "ITEMS" | null;
  /** Lines that checkout adds: tips, fees, donations. */
  items: LineItem[];
  offline: boolean;
  /** The ticket as the back office returned it: the sale is done. */
  ticket: TicketRecord | null;
  /** A tip is being added to a card payment. */
  isProcessing: boolean;
  /** The kitchen got the order before it was paid. */
  isFiredTicket: boolean;
  /** The card reader doesn't ask for a card yet. */
  isReaderPreparing: boolean;
  /** The card payment under way. */
  stripePaymentIntent: ProcessorPaymentIntent | null;
  errorCode: string | null;
  /** The donation chosen. */
  charity: LineItem | null;
  /** What failed: the back office's reply, or the exception. */
  error: unknown;
  /** The one chosen last, with what the payments before it have left of its `BALANCE`. */
  giftcard: GiftCardRecord | null;
  /** What each choice of a gift card has replaced: the card before it, and the amounts before they were capped. */
  giftCardChoices: ({ previous: GiftCardRecord | null } & Pick<PaymentSource, "AMOUNT" | "AMOUNT_TIP">)[];
  redeemRules: RedeemRule[];
  /** "Retry Payments" was used. */
  retry: boolean;
  reattempts: number;
  timeout: boolean;
  /** Changes when the customer's side has taken a card: the card step then looks at once. */
  paymentCheck: number | string;
  /** The location's `TIP_MODE` when checkout was opened. */
  tipMode: string | null;
  /** A tip has been chosen for the tender being taken. */
  isTipped: boolean;
  /** Where a tip chosen before the payment leads. */
  tipRedirect: CheckoutStepKey;
  /** Declined charges that the card step has reported. */
  checkedCharges: string[];
  /** 1 while rewards may be offered. */
  showRewardsModal: 0 | 1;
  signed: boolean;
}

const newTender = (): PaymentSource => ({
  TYPE: null,
  AMOUNT: null,
  AMOUNT_TIP: null,
  CONTENT: null,
  TIP_ID: null,
  FEE_ID: null,
  INTENT: null,
  ITEMS: [],
});

const initialState: CheckoutState = {
  step: "TYPE",
  stepParams: null,
  patron: null,
  source: { ...newTender(), AMOUNT_TIP: 0, OVERRIDE_EXTEND: false },
  splitType: null,
  items: [],
  offline: false,
  ticket: null,
  isProcessing: false,
  isFiredTicket: false,
  isReaderPreparing: false,
  stripePaymentIntent: null,
  errorCode: null,
  charity: null,
  error: null,
  giftcard: null,
  giftCardChoices: [],
  redeemRules: [],
  retry: false,
  reattempts: 0,
  timeout: false,
  paymentCheck: 0,
  tipMode: null,
  isTipped: false,
  tipRedirect: "CARD",
  checkedCharges: [],
  showRewardsModal: 1,
  signed: false,
};
const { changes, sets, merges, reducer } = defineSlice(initialState);

// The first four only set the field. Screens use `resetCheckout`, `updateCheckoutItems`, `updateCheckoutPatron` and
// `updateCheckoutTicket`, which do what else belongs to it.
export const clearCheckout = changes("RESET_CHECKOUT", () => initialState);
export const setCheckoutItems = sets("items", "UPDATE_CHECKOUT_ITEMS");
export const setCheckoutPatron = sets("patron", "UPDATE_CHECKOUT_PATRON");
export const setCheckoutTicket = sets("ticket", "UPDATE_CHECKOUT_TICKET");
export const updateCheckout = merges("UPDATE_CHECKOUT");
export const updateCheckoutStep = sets("step", "UPDATE_CHECKOUT_STEP");
export const updateCheckoutStepParams = sets("stepParams", "UPDATE_CHECKOUT_STEP_PARAMS");
export const updateCheckoutSource = sets("source", "UPDATE_CHECKOUT_SOURCE");
export const updateCheckoutOffline = sets("offline", "UPDATE_CHECKOUT_OFFLINE");
export const updateCheckoutIsProcessing = sets("isProcessing", "UPDATE_CHECKOUT_IS_PROCESSING");
export const updateCheckoutIsFiredTicket = sets("isFiredTicket", "UPDATE_CHECKOUT_IS_FIRED_TICKET");
export const updateCheckoutStripePaymentIntent = sets("stripePaymentIntent", "UPDATE_CHECKOUT_STRIPE_PAYMENT_INTENT");
/** A card payment, made for the tender being taken. */
export const updateCheckoutCard = changes("UPDATE_CHECKOUT_CARD", ({ source }, intent: ProcessorPaymentIntent) => ({
  source: { ...source, INTENT: intent, CONTENT: intent.id },
  stripePaymentIntent: intent,
}));
/** Follows the card payment that checkout waits for. */
export const followPaymentIntent =
  (intent: ProcessorPaymentIntent): Thunk =>
  (dispatch, getState) => {
    if (getState().checkout.stripePaymentIntent?.id === intent.id) dispatch(updateCheckoutStripePaymentIntent(intent));
  };
export const updateCheckoutErrorCode = sets("errorCode", "UPDATE_CHECKOUT_ERROR_CODE");
export const updateCheckoutCharity = sets("charity", "UPDATE_TICKET_CHARITY");
export const updateCheckoutLoyaltyReward = sets("redeemRules", "UPDATE_CHECKOUT_REDEEM_RULES");
export const updateCheckoutRetry = sets("retry", "UPDATE_CHECKOUT_RETRY");
export const updateCheckoutReattempts = sets("reattempts", "UPDATE_CHECKOUT_REATTEMPTS");
export const updateCheckoutTimeout = sets("timeout", "UPDATE_CHECKOUT_TIMEOUT");
export const updateCheckoutError = sets("error", "UPDATE_CHECKOUT_ERROR");
export const updateCheckoutGiftcard = sets("giftcard", "UPDATE_CHECKOUT_GIFTCARD");
/** A coupon's code, typed on the customer's side. Nothing keeps it yet. */
export const updateCheckoutCoupon = createAction<unknown>("UPDATE_CHECKOUT_COUPON");
export const updateCheckoutPaymentCheck = sets("paymentCheck", "UPDATE_CHECKOUT_PAYMENT_CHECK");
export const updateShowRewardsModal = sets("showRewardsModal", "UPDATE_SHOW_REWARDS_MODAL");
export const updateCheckoutSplitType = sets("splitType", "UPDATE_CHECKOUT_SPLIT_TYPE");
export const updateCheckoutTipped = sets("isTipped", "UPDATE_CHECKOUT_TIPPED");
export const updateCheckoutTipRedirect = sets("tipRedirect", "UPDATE_CHECKOUT_TIP_REDIRECT");
export const updateCheckoutCheckedCharges = sets("checkedCharges", "UPDATE_CHECKOUT_CHECKED_CHARGES");
export const updateCheckoutSigned = sets("signed", "UPDATE_CHECKOUT_SIGNED");

/** Sets fields of the tender being taken. */
export const changeSource = changes("CHANGE_CHECKOUT_SOURCE", ({ source }, fields: Partial<PaymentSource>) => ({
  source: { ...source, ...fields },
}));

const setSource =
  <Field extends keyof PaymentSource>(field: Field) =>
  (value: PaymentSource[Field]) =>
    changeSource({ [field]: value });

export const updateSourceType = setSource("TYPE");
export const updateSourceAmount = setSource("AMOUNT");
export const updateSourceTipAmount = setSource("AMOUNT_TIP");
export const updateSourceContent = setSource("CONTENT");
export const updateSourceTipID = setSource("TIP_ID");
export const updateSourceFeeID = setSource("FEE_ID");
export const updateSourceIntent = setSource("INTENT");
export const updateSourceOverrideExtend = setSource("OVERRIDE_EXTEND");
export const updateSourceItems = setSource("ITEMS");

/** Makes room for the next tender, after one was recorded. */
export const resetCheckoutSource = () => updateCheckoutSource(newTender());

/** Asks for the tip first, and comes back to the step that takes the payment. */
export const startPreTippingFlow = (step: CheckoutStepKey) => updateCheckout({ tipRedirect: step, step: "TIP" });

export default reducer();
