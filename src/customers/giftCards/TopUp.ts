import { addToGiftCard, fetchGiftCard } from "@/backoffice/giftCards";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import type { Cents } from "@/records/common";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";

/** Adds amounts to gift cards without a sale. An amount whose answer was lost is looked for in the card's log. */
export class TopUp {
  private last: { card: GiftCardRecord["ID"]; amount: Cents; doubt: Doubt<GiftCardDetail> } | null = null;

  /** Resolves with the card as it is afterwards. After a failure it can be asked for the same again. */
  add(card: GiftCardRecord, amount: Cents): Promise<GiftCardDetail> {
    if (this.last?.card !== card.ID || this.last.amount !== amount) this.last = { card: card.ID, amount, doubt: {} };
    return sendOnce(this.last.doubt, async () => {
      const before = countEntries(await fetchGiftCard(card), amount);
      return {
        send: () => addToGiftCard(card, amount),
        trace: () => fetchGiftCard(card).then((now) => countEntries(now, amount) > before && now),
        isRefusalFinal: true,
      };
    });
  }
}

const countEntries = ({ LOGS }: GiftCardDetail, amount: Cents) =>
  (LOGS ?? []).filter(({ AMOUNT, TICKET_ID }) => AMOUNT === amount && !TICKET_ID).length;
