import { addToGiftCard, fetchGiftCard } from "@/backoffice/giftCards";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import { type Cents, HOUR } from "@/records/common";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { toDollars } from "@/values/money";
import { changeEntry, noteSale } from "../checkout/journal/journal";

interface TopUp {
  /** When it was last tried. */
  tried: number;
  doubt: Doubt<GiftCardDetail>;
  sending?: Promise<GiftCardDetail>;
}

/**
 * Those whose end isn't known, by their entries in the journal: their cards may be closed meanwhile, and others have their
 * turn. An hour later the same amount in a card's log is another one.
 */
const memory = perStore(() => new Map<string, TopUp>());

/**
 * Adds an amount to a gift card without a sale, and resolves with the card as it is afterwards. After a failure it can be
 * asked for the same again: an amount whose answer was lost is looked for in the card's log.
 */
export const topUpCard =
  (card: GiftCardRecord, amount: Cents): Thunk<Promise<GiftCardDetail>> =>
  (dispatch, getState) => {
    const entry = `top-up_${card.ID}_${amount}`;
    const held = memory(getState);
    const earlier = held.get(entry);
    const topUp: TopUp = earlier && Date.now() - earlier.tried < HOUR ? earlier : { tried: Date.now(), doubt: {} };
    held.set(entry, topUp);
    const add = async () => {
      const before = countEntries(await fetchGiftCard(card), amount);
      return {
        send: async () => {
          await dispatch(noteSale(entry, { notice: describeDoubt(card, amount) }));
          topUp.tried = Date.now();
          return addToGiftCard(card, amount);
        },
        trace: () => fetchGiftCard(card).then((now) => countEntries(now, amount) > before && now),
        isRefusalFinal: true,
      };
    };
    topUp.sending ??= sendOnce(topUp.doubt, add).finally(() => {
      topUp.sending = undefined;
      if (topUp.doubt.trace) return;
      held.delete(entry);
      dispatch(changeEntry(entry, { notice: null }));
    });
    return topUp.sending;
  };

const countEntries = ({ LOGS }: GiftCardDetail, amount: Cents) =>
  (LOGS ?? []).filter(({ AMOUNT, TICKET_ID }) => AMOUNT === amount && !TICKET_ID).length;

/** What the cashier reads after a restart. With the app ends what it knows of the try, and the next one would be a second. */
const describeDoubt = ({ FULL_NAME, PAN_ID }: GiftCardRecord, amount: Cents): [string, string] => {
  const whose = FULL_NAME ? ` of ${FULL_NAME}` : PAN_ID ? ` ending in ${PAN_ID.slice(-4)}` : "";
  const what = `${toDollars(amount, true)} was added to the gift card${whose}`;
  const hint = 'Check its transactions in "Gift Cards" before you add it again.';
  return ["Balance Not Confirmed", `The app was closed before it was known whether ${what}. ${hint}`];
};
