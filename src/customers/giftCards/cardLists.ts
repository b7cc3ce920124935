import type { Time } from "@/records/common";
import type { GiftCardRecord } from "@/records/customers";
import type { CardsState } from "@/store/slices/cards";
import { dayjs } from "@/values/dates";

export const hasBalance = ({ BALANCE }: GiftCardRecord) => BALANCE > 0;

/** Those that hold money come first, the newest at the top. */
export const sortCards = (cards: GiftCardRecord[]): GiftCardRecord[] => [
  ...cards.filter(hasBalance).sort((a, b) => b.DATE_CREATED - a.DATE_CREATED),
  ...cards.filter((card) => !hasBalance(card)),
];

export function filterCards(cards: GiftCardRecord[], { LOCATION_ID, DATE_CREATED }: CardsState["filter"]) {
  const { start, end } = Array.isArray(DATE_CREATED) ? { start: null, end: null } : DATE_CREATED;
  return cards.filter(
    (card) =>
      (LOCATION_ID.length === 0 || LOCATION_ID.includes(card.LOCATION_ID)) &&
      !(start && card.DATE_CREATED < start) &&
      !(end && card.DATE_CREATED > end),
  );
}

/** In groups of four, as on the card; no line of a message ends between them. */
export const showCardNumber = (number: string) => number.replace(/.{4}(?!$)/g, "$&\u00a0");

export const showCardDate = (time: Time) => dayjs(time).format("h:mm a MMM Do, YYYY");
