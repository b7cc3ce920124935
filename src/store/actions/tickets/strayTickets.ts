import { logConsole } from "@/backoffice/log";
import { lookUpTicket } from "@/backoffice/lookUp";
import { request } from "@/backoffice/request";
import { remove } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateOffline } from "@/store/slices/offline";
import { whileBound } from "@/store/whileBound";
import { isPaidSince } from "../checkout/ticketChanges";
import { giveToQueuedSale, soldTickets } from "./soldTickets";

/**
 * The kitchen gets some tickets before they are paid. When the back office makes one only after its sale was given up,
 * nobody sees it any more: it is deleted, and lies on the device until it is known to be gone. A sale that was paid or
 * queued meanwhile keeps it. Never rejects.
 */
export const dropStrayTicket =
  (UNIQUE_ID: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const others = () => remove(getState().offline.strayTickets, (stray) => stray.UNIQUE_ID === UNIQUE_ID);
    dispatch(updateOffline({ strayTickets: [...others(), { UNIQUE_ID }] }));
    try {
      const found = await whileBound(getState, lookUpTicket(UNIQUE_ID));
      const isWanted = !found || dispatch(giveToQueuedSale(found)) || soldTickets(getState).has(UNIQUE_ID);
      const isTakenOver = !!found && (!!found.DATE_SENT || isPaidSince(found, [])); // by another register
      if (!isWanted && !isTakenOver) await request(`tickets/${found.ID}`, "DELETE", {});
      dispatch(updateOffline({ strayTickets: others() }));
    } catch (failure) {
      logConsole("Couldn't delete ticket", failure);
    }
  };

/** Whenever the line is back. */
export const dropStrayTickets = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  for (const { UNIQUE_ID } of getState().offline.strayTickets) await dispatch(dropStrayTicket(UNIQUE_ID));
};
