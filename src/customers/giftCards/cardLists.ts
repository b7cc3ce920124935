import type { Time } from "@/records/common";
import type { GiftCardRecord } from "@/records/customers";
import type { CardsState } from "@/store/slices/cards";
import { dayjs } from "@/values/dates";

/** Those that hold money, and the empty ones. */
export function splitCards(cards: GiftCardRecord[]) {
  const active: GiftCardRecord[] = [];
  const empty: GiftCardRecord[] = [];
  for (const card of cards) (card.BALANCE > 0 ? active : empty).push(card);
  return { active, empty };
}

/** Those that hold money come first, the newest at the top. */
export function sortCards(cards: GiftCardRecord[]): GiftCardRecord[] {
  const { active, empty } = splitCards(cards);
  return active.sort((a, b) => b.DATE_CREATED - a.DATE_CREATED).concat(empty);
}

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
