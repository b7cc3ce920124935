import { isAutoGratuity } from "@/pricing/gratuity";
import { isServiceFee } from "@/pricing/serviceFees";
import { getItemTotalSum, getTicketTax, getTicketTotalWithoutTax } from "@/pricing/totals";
import type { CheckoutTicket, PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { isDonation } from "@/records/lineTypes";
import type { RedeemRule } from "@/records/menu";
import { deviceSetting, locationSetting } from "@/records/settings";
import { type LineItem, TAX_STATUSES, type TicketRecord } from "@/records/tickets";
import type { RootState, Thunk } from "@/store/reducer";
import type { CartState } from "@/store/slices/cart";
import { checkTaxOverride } from "@/store/slices/menu";
import { sumOf } from "@/values/sum";
import { fetchShownDetails } from "../checkout/unsaid";
import type { CartLists } from "./kitchenOrder";

// What is due, paid, taxed and tipped. Paid lines of a ticket count in none of it.

/** What is still to pay for the sale in checkout, its payments not taken off. */
export const fetchTotal = (): Thunk<Cents> => (dispatch) => getItemTotalSum(dispatch(fetchSaleLines()));

/** The same before tax. */
export const fetchAmount = (): Thunk<Cents> => (dispatch) => getTicketTotalWithoutTax(dispatch(fetchSaleLines()));

export const fetchTax = (): Thunk<Cents> => (dispatch) => getTicketTax(dispatch(fetchSaleLines()));

/** The goods, and what checkout added to them. */
const fetchSaleLines = (): Thunk<LineItem[]> => (dispatch, getState) =>
  dispatch(fetchDueLines([...getState().ticket.items, ...getState().checkout.items]));

/** What decides on the taxes and the service fees of an order. */
export type OrderKind = Pick<CheckoutTicket, "type" | "taxEnabled" | "taxTicketTypeEnabled">;

/** The same of an open ticket, as checkout takes it over. */
export function kindOf({ menu }: RootState, { TICKET_TYPE_ID: type, PAYMENT_INTENT: intent }: TicketRecord): OrderKind {
  const isFree = menu.orderTypes.find(({ ID }) => ID === type)?.TAX_DISABLED;
  const taxTicketTypeEnabled = !(isFree && intent?.TAX_STATUS === TAX_STATUSES.USE_ORDER_TYPE);
  return { type, taxEnabled: intent?.TAX_STATUS !== TAX_STATUSES.OFF, taxTicketTypeEnabled };
}

/** That of a cart whose order type nobody has chosen yet. */
const untyped = (taxEnabled: boolean): OrderKind => ({ type: null, taxEnabled, taxTicketTypeEnabled: true });

/** The unpaid ones of these lines, else of the sale's goods, each with the tax and the `TOTAL` that are asked for it. */
export const fetchDueLines =
  (lines?: LineItem[], kind?: OrderKind): Thunk<LineItem[]> =>
  (dispatch, getState) =>
    dispatch(taxLines((lines ?? getState().ticket.items).filter(isUnpaid), kind ?? getState().ticket));

/** A tax-free order type leaves the tax on some products. */
const taxLines =
  (lines: LineItem[], { taxEnabled, taxTicketTypeEnabled }: Omit<OrderKind, "type">): Thunk<LineItem[]> =>
  (dispatch) => {
    const isTaxed = (line: LineItem) => taxEnabled && (taxTicketTypeEnabled || dispatch(checkTaxOverride(line)));
    return lines.map((line) => (isTaxed(line) ? line : { ...line, AMOUNT_TAX: 0, TOTAL: line.AMOUNT }));
  };

/** Tax and total of these lines under a tax-free order type. */
export const getTicketTotalTaxDisabledBreakdown =
  ({ ITEMS }: Pick<TicketRecord, "ITEMS">): Thunk<{ tax: Cents; total: Cents }> =>
  (dispatch) =>
    addUp(dispatch(taxLines(ITEMS, { taxEnabled: true, taxTicketTypeEnabled: false })));

const addUp = (lines: LineItem[]) => ({ tax: getTicketTax(lines), total: getItemTotalSum(lines) });

const isUnpaid = (line: LineItem) => !line.DATE_PAYED;

// ------------------------------------------------------------------------------------------------------- the payments

/** What the tender being taken pays. */
export const fetchSourceAmount = (): Thunk<Cents | null> => (_, getState) => getState().checkout.source.AMOUNT;

const sumOfSources = (sources: PaymentSource[]) => sumOf(sources, ({ AMOUNT }) => AMOUNT);

/** What the recorded tenders pay. */
export const fetchPaymentTotal = (): Thunk<Cents> => (_, getState) => sumOfSources(getState().ticket.sources);

export const fetchPaymentTotalExcludingRewards = (): Thunk<Cents> => (_, getState) =>
  sumOfSources(getState().ticket.sources.filter(({ TYPE }) => TYPE !== "REWARD"));

export const fetchRewardPaymentTotal = (): Thunk<Cents> => (dispatch) =>
  dispatch(fetchPaymentTotal()) - dispatch(fetchPaymentTotalExcludingRewards());

/** What the recorded tenders leave to pay. */
export const fetchAmountDue = (): Thunk<Cents> => (dispatch) => dispatch(fetchTotal()) - dispatch(fetchPaymentTotal());

export const fetchNumberOfSources = (): Thunk<number> => (_, getState) => getState().ticket.sources.length;

/** The change due on the last tender; null when it wasn't cash. */
export const isChangeRequired = (): Thunk<Cents | null> => (_, getState) => {
  const last = getState().ticket.sources.at(-1);
  return last?.TYPE === "CASH" ? Number.parseInt(String(last.CONTENT), 10) - (last.AMOUNT ?? 0) : null;
};

// ------------------------------------------------------------------------------------------------- tips, fees, rewards

/** Sums up unpaid lines of checkout and ticket. A line that stands in both counts once. */
const sumOnce =
  (matches: (line: LineItem) => boolean): Thunk<Cents> =>
  (_, getState) => {
    const { checkout, ticket } = getState();
    const met = new Set<unknown>();
    const lines = [...checkout.items, ...ticket.items].filter((line) => {
      const key = line.CART_ID || line.ID;
      return isUnpaid(line) && matches(line) && !met.has(key) && met.add(key);
    });
    return sumOf(lines, ({ TOTAL }) => TOTAL);
  };

export const fetchTotalTipAmount = () => sumOnce(({ TYPE }) => TYPE === "TIP");
export const fetchDonationAmount = () => sumOnce(isDonation);
export const fetchTotalFeeAmount = () => sumOnce(({ TYPE, NAME }) => TYPE === "FEE" && NAME === "Processing Fee");

/** The sale's tips that no payment has carried yet. */
export const fetchOpenTips = (): Thunk<Cents> => (dispatch, getState) => {
  const carried = sumOf(getState().ticket.sources, ({ AMOUNT_TIP }) => AMOUNT_TIP);
  return Math.max(dispatch(fetchTotalTipAmount()) - carried, 0);
};

const sumCheckoutLines =
  (field: "AMOUNT" | "TOTAL", matches: (line: LineItem) => boolean): Thunk<Cents> =>
  (_, getState) =>
    sumOf(getState().checkout.items.filter(matches), (line) => line[field]);

export const fetchCheckoutServiceFeeAmount = () => sumCheckoutLines("AMOUNT", isServiceFee);
export const fetchServiceFeeAmount = () => sumCheckoutLines("TOTAL", isServiceFee);
export const fetchExistingAutoGratuityAmount = () => sumCheckoutLines("TOTAL", isAutoGratuity);

/** Whether a line is the processing fee of this tender. */
export const isFeeOf =
  ({ FEE_ID }: PaymentSource) =>
  ({ TYPE, ID }: LineItem): boolean =>
    TYPE === "FEE" && ID === FEE_ID;

/** That of the tender being taken. */
export const fetchExistingFeeAmount = (): Thunk<Cents> => (dispatch, getState) =>
  dispatch(sumCheckoutLines("TOTAL", isFeeOf(getState().checkout.source)));

export const fetchExistingSourceFeeAmount = fetchExistingFeeAmount;

const sharesOf = (lines: LineItem[]) => lines.flatMap((line) => line.DISCOUNTS ?? []);

const sumPromotions =
  (matches: (promotionId: number) => boolean): Thunk<Cents> =>
  (_, getState) => {
    const shares = sharesOf(getState().ticket.items);
    const matching = shares.filter(({ PROMOTION_ID }) => PROMOTION_ID && matches(PROMOTION_ID));
    return sumOf(matching, ({ AMOUNT_ADJUSTED, AMOUNT }) => AMOUNT_ADJUSTED || AMOUNT);
  };

/** What one promotion takes off the ticket. */
export const fetchAppliedPromotionDiscount = (promotionId: number) => sumPromotions((id) => id === promotionId);

/** What the ticket's promotions and coupons take off it. */
export const fetchTotalCouponDiscount = (): Thunk<Cents> => (dispatch, getState) => {
  const { promotions } = getState().ticket;
  return dispatch(sumPromotions((id) => promotions.some(({ ID }) => ID === id)));
};

/** What loyalty rewards take off. */
export const fetchTotalLoyaltyDiscount = (): Thunk<Cents> => (_, getState) => {
  const { cart, ticket, shop } = getState();
  const lines = deviceSetting(shop.deviceSettings, "FIRE_ON_ADD_ITEM") === "1" ? ticket.items : cart.items;
  const rewards = sharesOf(lines).filter(({ REDEEM_RULE_ID }) => REDEEM_RULE_ID);
  return sumOf(rewards, ({ AMOUNT_ADJUSTED, AMOUNT }) => AMOUNT_ADJUSTED ?? AMOUNT);
};

/** The points that the ticket's rewards cost. */
export const fetchRewardSourcePointAmount = (): Thunk<number> => (_, getState) => {
  const { shop, ticket } = getState();
  if (locationSetting(shop.settings, "ADVANCED_LOYALTY_ENABLED") !== "1") return 0;
  return sumOf(ticket.redeemRules, ({ ID }) => shop.redeemRules.find((rule) => rule.ID === ID)?.POINT_AMOUNT);
};

// ------------------------------------------------------------------------------------------------------------ the cart

/** The open ticket that the cart edits. */
export const fetchCartTicket = (): Thunk<TicketRecord | null> => (_, getState) => {
  const { cart, tickets } = getState();
  return tickets.data.find((ticket) => ticket.UNIQUE_ID === cart.ticket) ?? null;
};

/** The lists that every change of the cart starts from: those of the open ticket that it edits, else its own. */
export const fetchCartLists = (): Thunk<CartLists> => (dispatch, getState) => {
  const ticket = dispatch(fetchCartTicket());
  const { items, discounts } = getState().cart;
  return ticket ? { items: ticket.ITEMS, discounts: ticket.DISCOUNTS ?? [] } : { items, discounts };
};

export const fetchCartItems = (): Thunk<LineItem[]> => (dispatch) => dispatch(fetchCartLists()).items;

export const fetchCartRedeemRules = (): Thunk<RedeemRule[]> => (dispatch, getState) =>
  dispatch(fetchCartTicket())?.REDEEM_RULES ?? getState().cart.redeemRules;

/** What is still to pay of the cart, and the tax in it. */
export const fetchCartCharge = (): Thunk<{ total: Cents; tax: Cents }> => (dispatch, getState) => {
  const ticket = dispatch(fetchCartTicket());
  const { tax } = getState().cart;
  // News that were on their way may still have the order type that it had before.
  const { TICKET_TYPE_ID = ticket?.TICKET_TYPE_ID ?? null } = dispatch(fetchShownDetails());
  const kind = ticket ? kindOf(getState(), { ...ticket, TICKET_TYPE_ID }) : untyped(tax);
  // The kitchen may have just got the order, and the back office not yet that its tax is off.
  const taxEnabled = kind.taxEnabled && (tax || !kind.taxTicketTypeEnabled);
  return addUp(dispatch(fetchDueLines(dispatch(fetchCartItems()), { ...kind, taxEnabled })));
};

/** What the customer's side shows: of the cart, of the tender being taken, and of the sale in checkout. */
export const fetchShownTotals = (): Thunk<{ cart: Cents; source: Cents | null; total: Cents }> => (dispatch) => ({
  cart: dispatch(fetchCartTotal()),
  source: dispatch(fetchSourceAmount()),
  total: dispatch(fetchTotal()),
});

/** The cart as the customer's side shows it: with the lines of its open ticket, and from "Charge" on with those being paid. */
export const fetchShownCart = (): Thunk<CartState> => (dispatch, getState) => {
  const { cart, ticket } = getState();
  return ticket.uniqueID ? cart : { ...cart, ...dispatch(fetchCartLists()) };
};

/** The lines of that cart as they are to pay. More may be sold on a ticket that was paid: that isn't due again. */
export const fetchShownLines = (): Thunk<LineItem[]> => (dispatch, getState) => {
  const { items, tax } = dispatch(fetchShownCart());
  const { uniqueID, taxTicketTypeEnabled } = getState().ticket;
  return dispatch(fetchDueLines(items, { ...untyped(tax), ...(uniqueID && { taxTicketTypeEnabled }) }));
};

export const fetchCartTotal = (): Thunk<Cents> => (dispatch) => getItemTotalSum(dispatch(fetchShownLines()));
