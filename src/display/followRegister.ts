import type { Product } from "@/records/menu";
import { fetchCartItems } from "@/store/actions/cart/totals";
import { checkSignIn } from "@/store/actions/devices/asDisplay";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { updateCartData } from "@/store/slices/cart";
import { type CheckoutStepKey, updateCheckout } from "@/store/slices/checkout";
import { type DisplayPayload, updateDisplayShowRewardsModal, updateDisplayState } from "@/store/slices/display";
import { updateTicket } from "@/store/slices/ticket";
import { isRecord } from "@/values/isRecord";
import { type DisplayRoute, displayNavigate, getScreenInFront } from "./displayNavigate";

/**
 * Takes a state of the register, and shows its screen. The sale comes whole and goes into this tablet's own slices, so
 * that the totals are worked out here as they are there.
 */
export const followRegister =
  (news: { state?: unknown; payload?: unknown } | null): Thunk =>
  (dispatch, getState) => {
    const payload = news?.payload;
    if (!isPayload(payload)) return;
    const items = payload.cart?.items ?? payload.ticket?.items ?? []; // they don't come twice
    dispatch(updateCheckout(payload.checkout ?? {}));
    dispatch(updateCartData({ ...payload.cart, items, ticket: null }));
    dispatch(updateTicket(withProducts(payload.ticket, getState().display.initial?.products)));
    dispatch(updateDisplayState(payload));
    dispatch(checkSignIn());
    if (payload.showRewardsModal) dispatch(updateDisplayShowRewardsModal(true));

    const screen = dispatch(chooseScreen(news?.state, payload));
    if (screen === "Receipt") {
      const sale = payload.checkout?.ticket?.UNIQUE_ID;
      const isRepeated = !!sale && receipt(getState).askedFor === sale;
      receipt(getState).askedFor = sale;
      // Who has answered the question for a receipt, and types for one or for their points, goes on.
      if (isRepeated && AFTER_RECEIPT.includes(getScreenInFront())) return;
    }
    if (screen) displayNavigate(screen);
  };

const receipt = perStore(() => ({ askedFor: undefined as string | undefined }));

/** Where the question for a receipt leads. */
const AFTER_RECEIPT: (string | null)[] = ["Email", "Phone", "New", "Complete", "Home"] satisfies DisplayRoute[];

const BY_STATE = new Map<unknown, DisplayRoute>([
  ["card", "Card"],
  ["loading", "Loading"],
  ["tip", "Tip"],
  ["signature", "Signature"],
  ["receipt", "Receipt"],
  ["custom", "Custom"],
]);

const BY_STEP = new Map<CheckoutStepKey | undefined, DisplayRoute>([
  ["TIP", "Tip"],
  ["CUSTOM_TIP", "Tip"],
  ["SIGNATURE", "Signature"],
  ["CARD", "Card"],
  ["PROCESSING", "Loading"],
  ["ERROR", "Loading"], // the cashier decides what follows, and the customer has held their card to the reader
  ["OFFLINE_CONFIRM", "Complete"], // there is no ticket yet to send a receipt of
]);

const chooseScreen =
  (state: unknown, { checkout }: DisplayPayload): Thunk<DisplayRoute | undefined> =>
  (dispatch) => {
    const front = getScreenInFront();
    const isAtKeys = front === "Phone" || front === "New" || front === "Email";
    let screen = BY_STATE.get(state);
    if (state === "cart") screen = dispatch(fetchCartItems()).length > 0 ? "Cart" : "Home";
    if (state === "checkout") {
      const { ticket, step, stripePaymentIntent } = checkout ?? {};
      screen = ticket ? "Receipt" : (BY_STEP.get(step) ?? (stripePaymentIntent ? "Card" : "Cart"));
    }
    // The cashier rings up while the customer types, and the register repeats itself after each short outage.
    const isTyping = screen === "Tip" ? front === "Custom" : isAtKeys && (screen === "Cart" || screen === "Home");
    return isTyping ? undefined : screen;
  };

/** A saved ticket's lines come without their products, whose tax would then be looked up in this tablet's old menu. */
function withProducts(ticket: DisplayPayload["ticket"], products: Product[] = []) {
  if (!ticket?.items || ticket.taxTicketTypeEnabled) return ticket ?? {};
  const items = ticket.items.map((line) => ({
    ...line,
    product: line.product ?? products.find(({ ID }) => ID === Number(line.OBJECT_ID)),
  }));
  return { ...ticket, items };
}

// ---------------------------------------------------------------------------- all that the screens count or go through

type Check = (value: unknown) => boolean;

/** A record whose fields pass these checks, as far as it has them. */
const having =
  (checks: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(checks).every(([key, check]) => value[key] === undefined || check(value[key]));
const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const orNull =
  (check: Check): Check =>
  (value) =>
    value === null || check(value);

const records = orNull(listOf(isRecord));
const text = orNull((value) => typeof value === "string");
const source = having({ AMOUNT: orNull(Number.isFinite) });
const lines = listOf(having({ SELECTIONS: records, TAX_RATES: records, DISCOUNTS: records }));

const isPayload = having({
  cart: having({ items: lines }),
  ticket: having({ items: lines, sources: listOf(source), redeemRules: listOf(isRecord), name: text }),
  checkout: having({
    items: lines,
    source,
    patron: orNull(having({ FULL_NAME: text, EMAIL: text })),
    ticket: orNull(having({ PHONE: text })),
    stepParams: orNull(having({ errorTitle: text, errorMessage: text })),
  }),
}) as (value: unknown) => value is DisplayPayload;
