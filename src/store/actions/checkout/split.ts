import { freeRewardedLine } from "@/pricing/rewards";
import { type Bill, getOpenLines, getSliceLines, getSlices, lessFreeItem } from "@/pricing/split";
import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";
import type { Thunk } from "@/store/reducer";
import { changeSource, updateCheckout, updateCheckoutSplitType } from "@/store/slices/checkout";
import {
  fetchAmountDue,
  fetchDueLines,
  fetchExistingAutoGratuityAmount,
  fetchOpenTips,
  fetchServiceFeeAmount,
} from "../cart/totals";

// How large the next payment of a sale is.

export const fetchBill = (): Thunk<Bill> => (dispatch, getState) => {
  const { ticket, shop, menu } = getState();
  const lines = freeRewardedLine(ticket, shop.redeemRules, menu.products, shop.settings);
  return {
    lines: lessFreeItem(dispatch(fetchDueLines(lines)), ticket.sources),
    serviceFee: dispatch(fetchServiceFeeAmount()),
    gratuity: dispatch(fetchExistingAutoGratuityAmount()),
    sources: ticket.sources,
    due: dispatch(fetchAmountDue()),
  };
};

/**
 * Makes the tender being taken pay this much, else all that is due, and forgets the lines that were chosen for it. It
 * carries what no payment has carried of the sale's tips, as far as it reaches.
 */
export const sizeTender =
  (amount?: Cents): Thunk =>
  (dispatch, getState) => {
    const { source } = getState().checkout;
    const AMOUNT = amount ?? dispatch(fetchAmountDue());
    const AMOUNT_TIP = Math.min(dispatch(fetchOpenTips()), AMOUNT);
    dispatch(changeSource({ AMOUNT, AMOUNT_TIP, ITEMS: source.ITEMS.filter(({ ID }) => ID === source.FEE_ID) }));
  };

/** The next payment is for all that is due. While nobody has paid, the sale can be split either way again. */
export const giveUpSplit = (): Thunk => (dispatch, getState) => {
  dispatch(sizeTender());
  if (getState().ticket.sources.length === 0) dispatch(updateCheckoutSplitType(null));
};

/** Asks how this much is paid. */
export const splitByAmount =
  (amount: Cents): Thunk =>
  (dispatch) => {
    if (!(amount > 0 && amount <= dispatch(fetchAmountDue()))) return;
    dispatch(sizeTender(amount));
    dispatch(updateCheckout({ splitType: "AMOUNT", step: "PAYMENT" }));
  };

/** Asks how these lines of the bill are paid, with their shares of service fee and gratuity. */
export const splitByLines =
  (lines: LineItem[]): Thunk =>
  (dispatch) => {
    const bill = dispatch(fetchBill());
    const slices = getSlices(bill, lines);
    if (slices.amount <= 0) return;
    // An earlier payment may have carried more than its share, or less.
    const isLast = lines.length === getOpenLines(bill).length;
    const tips = isLast ? slices.amount : Math.min(slices.autoGratuitySlice, slices.amount);
    const AMOUNT_TIP = Math.min(dispatch(fetchOpenTips()), tips);
    dispatch(changeSource({ AMOUNT: slices.amount, AMOUNT_TIP, ITEMS: [...lines, ...getSliceLines(slices)] }));
    dispatch(updateCheckout({ splitType: "ITEMS", step: "PAYMENT" }));
  };
