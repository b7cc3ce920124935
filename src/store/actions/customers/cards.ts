import { fetchGiftCards } from "@/backoffice/giftCards";
import type { GiftCardRecord } from "@/records/customers";
import { type Thunk, updateSlice } from "@/store/reducer";
import { whileBound } from "@/store/whileBound";

// A failed load rejects and leaves the cards as they are.

export const loadGiftCards = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const data = await whileBound(getState, fetchGiftCards());
  dispatch(updateSlice({ cards: { data } }));
};

/** Digital and physical cards are numbered apart, and stand in one list. */
const _prefixIds = (prefix: string, cards: GiftCardRecord[]) =>
  cards.map((card) => ({ ...card, ID: `${prefix}${card.ID}` }));
