import type { Patron } from "@/records/customers";
import type { Thunk } from "@/store/reducer";
import { resetKiosk, updateKiosk } from "@/store/slices/kiosk";
import { randomSecureString } from "@/values/ids";
import { ignore } from "@/values/ignore";
import { cancelIntent } from "../checkout/cancelCard";
import { releaseCards } from "../checkout/heldCards";

export const startKioskOrder =
  (name: string, phone: string | null, patron: Patron | null): Thunk =>
  (dispatch) => {
    dispatch(updateKiosk({ name, phone, patron, unique: `tick_${randomSecureString()}` }));
  };

/** Done, or given up: then no money stays held on the customer's card. */
export const endKioskOrder = (): Thunk => (dispatch, getState) => {
  const { payment, ticket } = getState().kiosk;
  if (payment && !ticket) dispatch(cancelIntent(payment)).catch(ignore); // it keeps trying by itself
  dispatch(resetKiosk());
  dispatch(releaseCards());
};
