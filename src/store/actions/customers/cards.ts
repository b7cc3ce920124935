import { fetchGiftCards } from "@/backoffice/giftCards";
import { type Thunk, updateSlice } from "@/store/reducer";
import { whileBound } from "@/store/whileBound";

// A failed load rejects and leaves the cards as they are.

export const loadGiftCards = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const data = await whileBound(getState, fetchGiftCards());
  dispatch(updateSlice({ cards: { data } }));
};
