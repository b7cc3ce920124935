import { updateCartItem } from "@/pricing/cart";
import { fetchTipLineItem } from "@/pricing/lines";
import { getKioskReward } from "@/pricing/rewards";
import { getItemTotalSum } from "@/pricing/totals";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { STRIPE_CP_FIXED_FEE } from "@/records/readers";
import { locationSetting, settingText } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { type KioskState, updateKioskCart, updateKioskCartLoyaltyRule } from "@/store/slices/kiosk";
import { checkTaxOverride } from "@/store/slices/menu";
import { getProcessingFee, makeProcessingFeeLine } from "../cart/fees";
import { withoutTax } from "../checkout/finish/finishSale";

// The customer of a self-order stand bears the card processor's fee: one line of the cart carries it, made anew with
// every change.

/** A tip from the reader leaves the fee as it was charged. */
export const addKioskItem = (line: LineItem): Thunk =>
  line.TYPE === "TIP" || line.TYPE === "FEE" ? changeCart(line) : updateKioskItem(line);
export const updateKioskItem = (line: LineItem) => changeOrder(line, false);
export const removeKioskItem = (line: LineItem) => changeOrder(line, true);

const changeOrder =
  (line: LineItem, removeItem: boolean): Thunk =>
  (dispatch) => {
    dispatch(changeCart(line, removeItem));
    dispatch(limitReward());
    dispatch(updateKioskProcessing());
  };

/** A reward that was taken on ten drinks must not make one drink free. It never grows, and goes when it is worth nothing. */
const limitReward = (): Thunk => (dispatch, getState) => {
  const { kiosk } = getState();
  const { cartLoyaltyRule: chosen, location } = kiosk;
  if (!chosen) return;
  const rule = location?.REDEEM_RULES.find(({ ID }) => ID === chosen.ID);
  const AMOUNT = rule ? Math.min(chosen.AMOUNT, getKioskReward(rule, kiosk)) : 0;
  dispatch(updateKioskCartLoyaltyRule(AMOUNT > 0 ? { ...chosen, AMOUNT } : null));
};

const changeCart =
  (line: LineItem, removeItem = false): Thunk =>
  (dispatch, getState) => {
    const { menu, kiosk } = getState();
    const { items } = updateCartItem({ items: kiosk.cart, discounts: [], cartItem: line, removeItem });
    const type = Number.parseInt(settingText(kiosk.deviceSettings.KIOSK_TICKET_TYPE), 10);
    const isTaxFree = menu.orderTypes.some(({ ID, TAX_DISABLED }) => ID === type && TAX_DISABLED);
    const isTaxed = (priced: LineItem) => !isTaxFree || dispatch(checkTaxOverride(priced));
    dispatch(updateKioskCart(items.map((priced) => (isTaxed(priced) ? priced : withoutTax(priced)))));
  };

/** Without a reward. */
export const resetKioskCartLoyaltyRule = (): Thunk => (dispatch) => {
  dispatch(updateKioskCartLoyaltyRule(null));
  dispatch(updateKioskProcessing());
};

/** Works out the fee line for the cart as it is. */
export const updateKioskProcessing = (): Thunk => (dispatch, getState) => {
  const { kiosk, shop } = getState();
  const fee = kiosk.cart.findIndex((line) => line.TYPE === "FEE" && line.NAME === "Processing Fee");
  const cart = kiosk.cart.filter((_, index) => index !== fee);
  // On a stand the fee is off only when somebody switched it off; on a register only "1" switches it on.
  const isPassedOn = locationSetting(shop.settings, "PASS_PROCESSING_FEES_POS") !== "0" && cart.length > 0;
  const total = toCharge({ ...kiosk, cart });
  const amount = total > 0 ? getProcessingFee(total, STRIPE_CP_FIXED_FEE) : 0;
  dispatch(updateKioskCart(isPassedOn ? [...cart, makeProcessingFeeLine(amount)] : cart));
};

/** What the card is charged. */
export const fetchKioskCardTotal = (): Thunk<number> => (_, getState) => toCharge(getState().kiosk);

export const toCharge = ({ cart, cartLoyaltyRule }: KioskState): number =>
  getItemTotalSum(cart) - (cartLoyaltyRule?.AMOUNT ?? 0);

/** The order once a card has paid it. The reader may have asked for a tip. */
export function withPayment(order: KioskState, intent: ProcessorPaymentIntent): KioskState {
  const paid = { ...order, payment: { ...intent, amount: toCharge(order) } };
  const tip = intent.amount_details?.tip?.amount;
  if (tip == null || order.deviceTip) return paid;
  return { ...paid, deviceTip: true, cart: tip > 0 ? [...order.cart, fetchTipLineItem(tip)] : order.cart };
}
