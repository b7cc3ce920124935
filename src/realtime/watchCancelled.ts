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

/**
 * A printer that stays off owes hundreds of slips by the evening, and each question brings a whole order. So a few are
 * asked about, others each time.
 */
const AT_ONCE = 5;

export const dropCancelled = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { failedPrints, lateSends } = getState().hardware;
  const missing = [...lateSends.map(({ ID }) => ID), ...failedPrints.map(({ ticket }) => ticket)];
  let asked = 0;
  for (const ID of new Set(missing.sort(() => Math.random() - 0.5))) {
    if (ID === undefined || getState().tickets.data.some(hasId(ID)) || dispatch(livesOn(ID))) continue;
    if (asked++ === AT_ONCE) return;
    const found = await whileBound(getState, lookUpTicket(ID));
    if (!found || isVoided(found)) dispatch(dropSlips({ ID }));
  }
};
