import type { CheckoutTicket } from "@/records/checkout";
import type { Product, RedeemRule } from "@/records/menu";
import type { LocationSettings } from "@/records/settings";
import type { Location } from "@/records/shop";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";
import type { CartState } from "./cart";
import type { CheckoutState } from "./checkout";

/** All that a display knows of its location: its `shop` and `menu` are left from the tablet's life as a register. */
interface DisplayInitialData {
  location: Location;
  settings: LocationSettings;
  redeemRules: RedeemRule[];
  products: Product[];
}

/** A register's own slices, and what else one of its states brings along. */
export type DisplayPayload = { checkout?: CheckoutState; ticket?: CheckoutTicket; cart?: CartState } & Record<
  string,
  unknown
>;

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

const { sets, merges, reducer } = defineSlice<DisplayState>({ state: null, initial: null, showRewardsModal: false });

export const updateDisplay = merges("UPDATE_DISPLAY");
export const updateDisplayState = sets("state", "UPDATE_DISPLAY_STATE");
export const updateDisplayShop = sets("shop", "UPDATE_DISPLAY_SHOP");
export const updateDisplayShowRewardsModal = sets("showRewardsModal", "UPDATE_DISPLAY_SHOW_REWARDS_MODAL");

/** Takes the customer off the sale that is shown. The register isn't told. */
export const clearDisplayPatron = (): Thunk => (dispatch, getState) => {
  const { state } = getState().display;
  if (state?.checkout?.patron)
    dispatch(updateDisplayState({ ...state, checkout: { ...state.checkout, patron: null } }));
};

export default reducer();
