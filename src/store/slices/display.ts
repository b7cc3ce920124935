import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Product, RedeemRule } from "@/records/menu";
import type { LocationSettings } from "@/records/settings";
import type { Location } from "@/records/shop";
import type { RootState, Thunk } from "../reducer";

/** All that a display knows of its location: its `shop` and `menu` are left from the tablet's life as a register. */
interface DisplayInitialData {
  location: Location;
  settings: LocationSettings;
  redeemRules: RedeemRule[];
  products: Product[];
}

/** A register's own slices, and what else one of its states brings along. */
export type DisplayPayload = Partial<Pick<RootState, "checkout" | "ticket" | "cart">> & Record<string, unknown>;

/** What a customer display knows: it shows another device's sale. */
export interface DisplayState {
  /** The sale, as the register last sent it. */
  state: DisplayPayload | null;
  /** What the back office answered when the display started. */
  initial: Partial<DisplayInitialData> | null;
  /** The customer may choose a reward. */
  showRewardsModal: boolean;
  shop?: unknown;
}

const initialState: DisplayState = { state: null, initial: null, showRewardsModal: false };

export const updateDisplay = createAction<Partial<DisplayState>>("UPDATE_DISPLAY");
export const updateDisplayState = createAction<DisplayState["state"]>("UPDATE_DISPLAY_STATE");
export const updateDisplayShop = createAction<unknown>("UPDATE_DISPLAY_SHOP");
export const updateDisplayShowRewardsModal = createAction<boolean>("UPDATE_DISPLAY_SHOW_REWARDS_MODAL");

/** Takes the customer off the sale that is shown. The register isn't told. */
export const clearDisplayPatron = (): Thunk => (dispatch, getState) => {
  const { state } = getState().display;
  if (state?.checkout?.patron)
    dispatch(updateDisplayState({ ...state, checkout: { ...state.checkout, patron: null } }));
};

export default createReducer(initialState, (on) => {
  on.addCase(updateDisplay, (display, { payload }) => ({ ...display, ...payload }));
  on.addCase(updateDisplayState, (display, { payload }) => ({ ...display, state: payload }));
  on.addCase(updateDisplayShop, (display, { payload }) => ({ ...display, shop: payload }));
  on.addCase(updateDisplayShowRewardsModal, (display, { payload }) => ({ ...display, showRewardsModal: payload }));
});
