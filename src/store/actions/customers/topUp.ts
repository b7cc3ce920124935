import { addToGiftCard, fetchGiftCard } from "@/backoffice/giftCards";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import { type Cents, HOUR } from "@/records/common";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";
import { toDollars } from "@/values/money";
import { changeEntry, noteSale } from "../checkout/journal";

interface TopUp {
  /** Its entry in the journal. */
  entry: string;
  /** When it was last tried. */
  tried: number;
  doubt: Doubt<GiftCardDetail>;
  sending?: Promise<GiftCardDetail>;
}

/**
 * The last one that was asked for: the card may be closed and opened again before its end is known. Later the same amount
 * in the card's log is another one.
 */
const memory = perStore((): { last: TopUp | null } => ({ last: null }));

/**
 * Adds an amount to a gift card without a sale, and resolves with the card as it is afterwards. After a failure it can be
 * asked for the same again: an amount whose answer was lost is looked for in the card's log.
 */
export const topUpCard =
  (card: GiftCardRecord, amount: Cents): Thunk<Promise<GiftCardDetail>> =>
  (dispatch, getState) => {
    const entry = `top-up_${card.ID}_${amount}`;
    const held = memory(getState);
    const isSame = held.last?.entry === entry && Date.now() - held.last.tried < HOUR;
    const last: TopUp = (isSame && held.last) || { entry, tried: Date.now(), doubt: {} };
    held.last = last;
    const add = async () => {
      const before = countEntries(await fetchGiftCard(card), amount);
      return {
        send: async () => {
          await dispatch(noteSale(entry, { notice: describeDoubt(card, amount) }));
          last.tried = Date.now();
          return addToGiftCard(card, amount);
        },
        trace: () => fetchGiftCard(card).then((now) => countEntries(now, amount) > before && now),
        isRefusalFinal: true,
      };
    };
    last.sending ??= sendOnce(last.doubt, add).finally(() => {
      last.sending = undefined;
      if (!last.doubt.trace) dispatch(changeEntry(entry, { notice: null }));
    });
    return last.sending;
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
