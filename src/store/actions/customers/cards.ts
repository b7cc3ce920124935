import { fetchGiftCards } from "@/backoffice/giftCards";
import { request } from "@/backoffice/request";
import type { GiftCardRecord } from "@/records/customers";
import { type Thunk, updateSlice } from "@/store/reducer";
import { updateDigitalCards, updatePhysicalCards } from "@/store/slices/cards";
import { storeReply, whileBound } from "@/store/whileBound";

// A failed load rejects and leaves the cards as they are.

export const loadGiftCards = () => storeReply(fetchGiftCards(), (data) => updateSlice({ cards: { data } }));

export const loadDigitalCards = (): Thunk<Promise<GiftCardRecord[]>> => async (dispatch, getState) => {
  const cards = await whileBound(getState, request<GiftCardRecord[]>("cards/digital"));
  return dispatch(updateDigitalCards(prefixIds("D", cards))).payload;
};

export const loadPhysicalCards = (): Thunk<Promise<GiftCardRecord[]>> => async (dispatch, getState) => {
  const cards = await whileBound(getState, request<GiftCardRecord[]>("cards/legacy"));
  return dispatch(updatePhysicalCards(prefixIds("P", cards))).payload;
};

/** Digital and physical cards are numbered apart, and stand in one list. */
const prefixIds = (prefix: string, cards: GiftCardRecord[]) =>
  cards.map((card) => ({ ...card, ID: `${prefix}${card.ID}` }));
