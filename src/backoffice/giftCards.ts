import type { Cents } from "@/records/common";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";
import type { Location } from "@/records/shop";
import { listOf } from "./fillGaps";
import { request } from "./request";

type Card = Pick<GiftCardRecord, "ID">;

/** Every card of the account: that can be tens of thousands. */
export const fetchGiftCards = () => listOf(request<GiftCardRecord[]>("cards", "GET", undefined, { isLong: true }));
export const fetchGiftCard = ({ ID }: Card) => request<GiftCardDetail>(`cards/${ID}`);

/** Also takes it from its owner. */
export const giveGiftCard = ({ ID }: Card, ACCOUNT_ID: number | null) =>
  request<GiftCardRecord>(`cards/device/gift/${ID}`, "PATCH", { ACCOUNT_ID });

/** Sent twice, it adds twice. */
export const addToGiftCard = ({ ID }: Card, AMOUNT: Cents) =>
  request<GiftCardDetail>(`cards/device/gift/${ID}`, "PATCH", { AMOUNT });

/** Where the account's cards can have been made. */
export const fetchFranchiseLocations = () =>
  listOf(request<Pick<Location, "ID" | "NAME">[]>("partner/franchise/locations"));

/** A page of the location's cards whose numbers end so: the first one, or the one after this card. */
export const findGiftCards = (SEARCH?: string, after?: Card) =>
  request<{ data: GiftCardRecord[]; hasMore: boolean }>("cards/dumb", "POST", {
    SEARCH,
    CURSOR: after ? { KEY: "BEFORE", VALUE: after.ID } : null,
  });
