/*
 * Looks up the tickets of sent sales in the offline queue side by side, and hands each one found
 * paid to `takePaid`. The result tells whether every lookup got an answer, not whether a sale was
 * dropped.
 */
import { isRefusal } from "@/backoffice/transport";
import { remove } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateOfflineTickets } from "@/store/slices/offline";
import { askForTicket } from "@/store/whileBound";
import { isPaidSince } from "../ticketChanges";
import { isPaidWith } from "./ownPayments";
import { takePaid } from "./takePaid";

/** Queued sales whose payment had arrived after all, and only its answer was lost, leave the queue. */
export const dropArrivedSales = (): Thunk<Promise<boolean>> => async (dispatch, getState) => {
  const sent = getState().offline.tickets.filter(({ local }) => local?.wasSent);
  const looked = await Promise.all(
    sent.map(async ({ ID, UNIQUE_ID, ITEMS, SOURCES, DEVICE_ID }) => {
      // A refusal is an answer and becomes null; any other failure becomes undefined, so the
      // sale's fate stays open.
      const found = await askForTicket(getState, ID ?? UNIQUE_ID).catch((failure) =>
        isRefusal(failure) ? null : undefined,
      );
      const payer = { wasSent: true, device: DEVICE_ID, items: ITEMS };
      if (found && isPaidSince(found, ITEMS) && isPaidWith(found, SOURCES, payer)) {
        const isIt = (sale: { UNIQUE_ID: string }) => sale.UNIQUE_ID === UNIQUE_ID;
        // The queue is read afresh, as it may have changed during the lookup.
        dispatch(updateOfflineTickets(remove(getState().offline.tickets, isIt)));
        dispatch(takePaid(found, ITEMS));
      }
      return found !== undefined;
    }),
  );
  // With nothing sent, this is true.
  return looked.every(Boolean);
};
