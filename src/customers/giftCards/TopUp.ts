import { addToGiftCard, fetchGiftCard } from "@/backoffice/giftCards";
import { isRefusal } from "@/backoffice/transport";
import type { Cents } from "@/records/common";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";

/** Adds amounts to gift cards without a sale. An amount whose answer was lost is looked for in the card's log. */
export class TopUp {
  /** The last one that got no answer, and how many entries of its amount the log had before. */
  private unanswered: { card: GiftCardRecord["ID"]; amount: Cents; entries: number } | null = null;

  /** Resolves with the card as it is afterwards. After a failure it can be asked for the same again. */
  async add(card: GiftCardRecord, amount: Cents): Promise<GiftCardDetail> {
    const before = await fetchGiftCard(card);
    if (this.hasArrived(before, amount)) return before;
    this.unanswered = { card: before.ID, amount, entries: countEntries(before, amount) };
    try {
      const after = await addToGiftCard(card, amount);
      this.unanswered = null;
      return after;
    } catch (failure) {
      if (isRefusal(failure)) this.unanswered = null;
      const after = this.unanswered && (await fetchGiftCard(card).catch(() => null));
      if (after && this.hasArrived(after, amount)) return after;
      throw failure;
    }
  }

  /** Says so only once: the same amount may be meant again. */
  private hasArrived(card: GiftCardDetail, amount: Cents): boolean {
    const sent = this.unanswered;
    const hasArrived = sent?.card === card.ID && sent.amount === amount && countEntries(card, amount) > sent.entries;
    if (hasArrived) this.unanswered = null;
    return hasArrived;
  }
}

const countEntries = ({ LOGS }: GiftCardDetail, amount: Cents) =>
  (LOGS ?? []).filter(({ AMOUNT, TICKET_ID }) => AMOUNT === amount && !TICKET_ID).length;
