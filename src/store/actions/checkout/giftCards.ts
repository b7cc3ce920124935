import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { GiftCardRecord } from "@/records/customers";
import type { Thunk } from "@/store/reducer";
import { changeSource, updateCheckout } from "@/store/slices/checkout";
import { fetchAmountDue, fetchTotalTipAmount } from "../cart/totals";

// Paying with a gift card. The back office takes the money only with the finished sale.

/** What the card has left after this sale's payments so far. */
export const getGiftCardBalance = ({ ID, BALANCE }: GiftCardRecord, sources: PaymentSource[]): Cents =>
  sources
    .filter(({ TYPE, CONTENT }) => TYPE === "E_GIFT_CARD" && String(CONTENT).endsWith(`-${ID}`))
    .reduce((left, { AMOUNT }) => left - (AMOUNT ?? 0), BALANCE);

/** Makes the card the tender being taken, for no more than it holds. `holder` is its number, or its owner's account. */
export const takeGiftCard =
  (card: GiftCardRecord, holder: string | number): Thunk =>
  (dispatch, getState) => {
    const { checkout, ticket } = getState();
    const { source, giftCardChoices } = checkout;
    const giftcard = { ...card, BALANCE: getGiftCardBalance(card, ticket.sources) };
    const AMOUNT = Math.min(source.AMOUNT ?? 0, giftcard.BALANCE);
    const AMOUNT_TIP = Math.min(source.AMOUNT_TIP ?? 0, AMOUNT);
    const choice = { previous: checkout.giftcard, AMOUNT: source.AMOUNT, AMOUNT_TIP: source.AMOUNT_TIP };
    dispatch(updateCheckout({ giftcard, giftCardChoices: [...giftCardChoices, choice] }));
    const CONTENT = `${holder}-${card.ID}`;
    dispatch(changeSource({ TYPE: "E_GIFT_CARD", CONTENT, AMOUNT, AMOUNT_TIP }));
  };

/**
 * Undoes the last `takeGiftCard`: the tender being taken is for the amount that was asked for before, as far as that is
 * still due. A gratuity may have been refused meanwhile.
 */
export const dropGiftCard = (): Thunk => (dispatch, getState) => {
  const { source, giftCardChoices } = getState().checkout;
  const asked = giftCardChoices.at(-1) ?? { ...source, previous: null };
  dispatch(updateCheckout({ giftcard: asked.previous, giftCardChoices: giftCardChoices.slice(0, -1) }));
  const AMOUNT = Math.min(asked.AMOUNT ?? 0, dispatch(fetchAmountDue()));
  const AMOUNT_TIP = Math.min(asked.AMOUNT_TIP ?? 0, dispatch(fetchTotalTipAmount()));
  dispatch(changeSource({ AMOUNT, AMOUNT_TIP, TYPE: null, CONTENT: null }));
};
