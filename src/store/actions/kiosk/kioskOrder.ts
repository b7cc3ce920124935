import type { Patron } from "@/records/customers";
import type { Thunk } from "@/store/reducer";
import { resetKiosk, updateKiosk } from "@/store/slices/kiosk";
import { randomSecureString } from "@/values/ids";
import { ignore } from "@/values/ignore";
import { cancelIntent } from "../checkout/cancelCard";
import { changeEntry } from "../checkout/journal";
import { leaveSale } from "../checkout/settleSales";

export const startKioskOrder =
  (name: string, phone: string | null, patron: Patron | null): Thunk =>
  (dispatch) => {
    dispatch(updateKiosk({ name, phone, patron, unique: `tick_${randomSecureString()}` }));
  };

/**
 * Done, or given up: then no money stays held on the customer's card. A paid order that nobody has confirmed yet is sent
 * until it has its ticket, whoever orders next.
 */
export const endKioskOrder = (): Thunk => (dispatch, getState) => {
  const { payment, ticket, unconfirmed, unique } = getState().kiosk;
  if (!ticket && !unconfirmed) {
    if (unique) dispatch(changeEntry(unique, { order: null }));
    if (payment) dispatch(cancelIntent(payment)).catch(ignore); // it keeps trying by itself
  }
  dispatch(resetKiosk());
  dispatch(leaveSale(unique));
};
