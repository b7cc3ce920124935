import { listOf } from "@/backoffice/fillGaps";
import { fetchGiftCards } from "@/backoffice/giftCards";
import { request } from "@/backoffice/request";
import type { GiftCardRecord } from "@/records/customers";
import { type Thunk, updateSlice } from "@/store/reducer";
import { updateDigitalCards, updatePhysicalCards } from "@/store/slices/cards";
import { storeReply, whileBound } from "@/store/whileBound";

// A failed load rejects and leaves the cards as they are.

export const loadGiftCards = () => storeReply(fetchGiftCards(), (data) => updateSlice({ cards: { data } }));

/** Digital and physical cards are numbered apart, and stand in one list. */
const loadWithPrefix =
  (prefix: string, path: string, store: typeof updateDigitalCards): Thunk<Promise<GiftCardRecord[]>> =>
  async (dispatch, getState) => {
    const cards = await whileBound(getState, listOf(request<GiftCardRecord[]>(path)));
    return dispatch(store(cards.map((card) => ({ ...card, ID: `${prefix}${card.ID}` })))).payload;
  };

export const loadDigitalCards = () => loadWithPrefix("D", "cards/digital", updateDigitalCards);
export const loadPhysicalCards = () => loadWithPrefix("P", "cards/legacy", updatePhysicalCards);
