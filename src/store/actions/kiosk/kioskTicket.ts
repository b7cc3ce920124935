import { generateTicket } from "@/backoffice/generateTicket";
import { LOG_SEVERITY, logException, logMessage } from "@/backoffice/log";
import { lookUpTicket } from "@/backoffice/lookUp";
import { lookUpPatron } from "@/backoffice/patrons";
import { request } from "@/backoffice/request";
import { isRefusal, refusalCode } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { fetchTipLineItem } from "@/pricing/lines";
import { getTicketTotalWithoutTax } from "@/pricing/totals";
import type { PaymentSource, TicketPayload } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { Patron } from "@/records/customers";
import { settingText } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { type KioskState, updateKiosk } from "@/store/slices/kiosk";
import { forgetCards } from "@/store/slices/offline";
import { ignore } from "@/values/ignore";
import { cancelIntent } from "../checkout/cards/cancelCard";
import { changeEntry, noteSale } from "../checkout/journal/journal";
import { isPaidWith } from "../checkout/journal/ownPayments";
import { resetKioskCartLoyaltyRule, toCharge } from "./kiosk";
import { findSoldOut } from "./loadKiosk";

/** Where a paid order stands: it has its ticket; it is `unconfirmed`; or nothing is paid, and it can be changed again. */
export type KioskOutcome = "confirmed" | "unconfirmed" | "open";

/** Makes the ticket of the paid order, with the tip that was chosen on the screen. Never fails: it says so itself. */
export const createKioskTicket = (tip: Cents): Thunk<Promise<KioskOutcome>> =>
  oneAtATime(async (dispatch, getState) => {
    const { kiosk } = getState();
    return kiosk.unconfirmed ? "unconfirmed" : dispatch(send(await describeTicket(kiosk, tip)));
  });

/** When a tip was last chosen, on whichever tip screen. */
const choices = perStore(() => ({ last: Number.NEGATIVE_INFINITY }));
const DOUBLE_MS = 2000;

/** Whether the tip counts that is chosen now. Right after another it is a slip of the finger. */
export const takesKioskTip = (): Thunk<boolean> => (_, getState) => {
  const choice = choices(getState);
  const isDouble = Math.abs(Date.now() - choice.last) < DOUBLE_MS;
  if (isDouble) logMessage("CHECKOUT_KIOSK_DOUBLE_CHECKOUT");
  else choice.last = Date.now();
  return !isDouble;
};

export const describeTicket = async (order: KioskState, tip: Cents): Promise<TicketPayload> => ({
  NAME: order.name ?? "",
  PHONE: order.phone,
  SOURCES: listSources(order, tip) as PaymentSource[],
  ACCOUNT_ID: await findAccount(order),
  TICKET_TYPE_ID: Number.parseInt(settingText(order.deviceSettings.KIOSK_TICKET_TYPE), 10),
  DEVICE_ID: order.device.ID,
  ITEMS: tip > 0 ? [...order.cart, fetchTipLineItem(tip)] : order.cart,
  UNIQUE_ID: order.unique ?? undefined,
});

/** Sends the unconfirmed ticket again, as it was. Where the kiosk does so by itself, a failure isn't reported again. */
export const retryKioskTicket = (isByItself = false): Thunk<Promise<KioskOutcome>> =>
  oneAtATime(async (dispatch, getState) => {
    const { unconfirmed } = getState().kiosk;
    return unconfirmed ? dispatch(send(unconfirmed, isByItself)) : "open";
  });

/** Gives the unconfirmed ticket up, and its card payment with it, unless it has come about after all. */
export const withdrawKioskTicket = (): Thunk<Promise<KioskOutcome>> =>
  oneAtATime(async (dispatch, getState) => {
    const { unconfirmed } = getState().kiosk;
    if (!unconfirmed?.UNIQUE_ID) return "open";
    try {
      const ticket = await lookUpTicket(unconfirmed.UNIQUE_ID);
      if (ticket) return dispatch(confirm(ticket, unconfirmed));
    } catch {
      const text = "We could not check whether your order went through, so nothing was cancelled.";
      systemAlert("Order Status Unknown", `${text} Please try again, or ask for shop assistance.`);
      return "unconfirmed";
    }
    return getState().kiosk.unconfirmed === unconfirmed ? dispatch(reopen()) : "open";
  });

/** There is no ticket, and so no payment: the cart can be changed again. */
const reopen = (): Thunk<KioskOutcome> => (dispatch, getState) => {
  const { payment, cart, unique } = getState().kiosk;
  if (unique) dispatch(changeEntry(unique, { order: null }));
  if (payment) dispatch(cancelIntent(payment)).catch(ignore); // it keeps trying by itself
  dispatch(updateKiosk({ unconfirmed: null, deviceTip: false, cart: cart.filter(({ TYPE }) => TYPE !== "TIP") }));
  return "open";
};

/** By the order's `unique`. */
const underWay = perStore(() => new Map<string | null, Promise<KioskOutcome>>());

/** Whoever asks while something is being done about the order's ticket gets the outcome of that. */
const oneAtATime =
  (work: Thunk<Promise<KioskOutcome>>): Thunk<Promise<KioskOutcome>> =>
  async (dispatch, getState) => {
    const { unique, ticket } = getState().kiosk;
    if (ticket) return "confirmed";
    const running = underWay(getState);
    const done = running.get(unique) ?? dispatch(work).finally(() => running.delete(unique));
    running.set(unique, done);
    return done;
  };

function listSources(order: KioskState, tip: Cents) {
  const { cart, payment, cartLoyaltyRule: reward } = order;
  const total = toCharge(order);
  const sources: Partial<PaymentSource>[] = [];
  if (total > 0) {
    const AMOUNT_TIP = tip + getTicketTotalWithoutTax(cart.filter(({ TYPE }) => TYPE === "TIP"));
    sources.push({ TYPE: "CARD_PRESENT", CONTENT: payment?.id ?? null, AMOUNT: total + tip, AMOUNT_TIP });
  }
  if (reward && reward.AMOUNT > 0) sources.push({ TYPE: "REWARD", CONTENT: reward.ID, AMOUNT: reward.AMOUNT });
  // A ticket without any would only be saved, and never reach the kitchen.
  return sources.length > 0 ? sources : [{ TYPE: "CASH", CONTENT: 0, AMOUNT: 0 }];
}

/** Null when it can neither be found nor made: the customer has paid, and gets the order all the same. */
async function findAccount({ patron, name, phone: PHONE }: KioskState): Promise<number | null> {
  if (patron?.ACCOUNT_ID) return patron.ACCOUNT_ID;
  if (!PHONE) return null;
  const found = await lookUpPatron({ PHONE }).catch(() => null);
  if (found?.ACCOUNT_ID) return found.ACCOUNT_ID;
  const made = await request<Patron | null>("terminal/patron", "POST", { FULL_NAME: name, PHONE }).catch(() => null);
  return made?.ACCOUNT_ID ?? null;
}

const cardOf = ({ SOURCES }: TicketPayload) => SOURCES?.find(({ TYPE }) => TYPE === "CARD_PRESENT");

const send =
  (body: TicketPayload, isByItself = false): Thunk<Promise<KioskOutcome>> =>
  async (dispatch, getState) => {
    const { UNIQUE_ID: unique = null } = body;
    const isLeft = () => getState().kiosk.unique !== unique; // the journal sees to it, and the next customer orders
    if (isLeft()) return "open";
    if (unique) await dispatch(noteSale(unique, { order: body }));
    try {
      const ticket = await generateTicket(body);
      if (!ticket.UNIQUE_ID) throw new TypeError("The reply names no ticket");
      return dispatch(confirm(ticket, body));
    } catch (failure) {
      if (isLeft()) return "unconfirmed";
      // That a repeat is refused says nothing about the first one.
      const isNone = isRefusal(failure) && !getState().kiosk.unconfirmed;
      if (isNone && refusalCode(failure) === "PRODUCT_OUT_OF_STOCK") {
        const outcome = dispatch(reopen()); // no repeat would help
        const names = (await dispatch(findSoldOut())).join(", ");
        const what = names ? `We don't have enough left of: ${names}.` : "An item in your cart has just sold out.";
        const text = `${what} You have not paid. Please change your cart.`;
        if (!isLeft()) systemAlert("Product Out Of Stock", text);
        return outcome;
      }
      // The points may have been spent at the counter meanwhile: every repeat would be refused, too.
      if (isNone && cardOf(body) && getState().kiosk.cartLoyaltyRule) {
        const outcome = dispatch(reopen());
        dispatch(updateKiosk({ patron: null }));
        dispatch(resetKioskCartLoyaltyRule());
        systemAlert("Reward Not Redeemed", "You have not paid. Please check out again, without the reward.");
        return outcome;
      }
      if (!isByItself) logException("KIOSK_GENERATE_TICKET_FAILURE", failure, LOG_SEVERITY.fatal);
      if (isNone && !cardOf(body)) {
        if (unique) dispatch(changeEntry(unique, { order: null }));
        systemAlert("Processing Error", "Order not complete. Ask for shop assistance to complete.");
        return "open";
      }
      dispatch(updateKiosk({ unconfirmed: body }));
      return "unconfirmed"; // which has a screen of its own: an alert would outlast it, up to the next customer
    }
  };

const confirm =
  (ticket: TicketRecord, body: TicketPayload): Thunk<KioskOutcome> =>
  (dispatch, getState) => {
    const card = cardOf(body);
    const id = String(card?.CONTENT);
    // A ticket that was given up may have arrived late, with the order's former payment: then this one is too many.
    if (card && !isPaidWith(ticket, [card], { wasSent: true })) dispatch(cancelIntent({ id })).catch(ignore);
    dispatch(forgetCards([id]));
    if (body.UNIQUE_ID) dispatch(changeEntry(body.UNIQUE_ID, { order: null }));
    if (getState().kiosk.unique === (body.UNIQUE_ID ?? null)) dispatch(updateKiosk({ ticket, unconfirmed: null }));
    return "confirmed";
  };
