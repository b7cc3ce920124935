import { lookUpTicket } from "@/backoffice/lookUp";
import { MINUTE } from "@/records/common";
import { isVoided } from "@/records/tickets";
import { getStore } from "@/running";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { dropSlips } from "@/store/slices/hardware";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { livesOn } from "./kitchenSends";

/**
 * Nobody is offered a slip for long of an order that was voided after it was done, or deleted while this device was away: no
 * event tells that. The returned call ends it.
 */
export function watchCancelled(): () => void {
  const timer = setInterval(() => getStore()!.dispatch(dropCancelled()).catch(ignore), MINUTE);
  return () => clearInterval(timer);
}

export const dropCancelled = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { failedPrints, lateSends } = getState().hardware;
  const missing = [...lateSends.map(({ ID }) => ID), ...failedPrints.map(({ ticket }) => ticket)];
  for (const ID of new Set(missing)) {
    if (ID === undefined || getState().tickets.data.some(hasId(ID)) || dispatch(livesOn(ID))) continue;
    const found = await whileBound(getState, lookUpTicket(ID));
    if (!found || isVoided(found)) dispatch(dropSlips({ ID }));
  }
};
