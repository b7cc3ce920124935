import { lookUpTicket } from "@/backoffice/lookUp";
import { request } from "@/backoffice/request";
import { removeItem } from "@/backoffice/tickets";
import { isRefusal } from "@/backoffice/transport";
import { isIn, isMissing } from "@/records/lineNames";
import type { LineItem } from "@/records/tickets";
import { remove } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { changeRecord, fetchTicket, updateUnsaved } from "@/store/slices/tickets";
import { asSaved } from "@/store/unsavedLines";
import { findOtherGoods } from "../ticketChanges";

/** Deletes the order that the kitchen got of this sale. The cart keeps what was changed since: it follows no line elsewhere. */
export const deleteFiredTicket = (): Thunk<Promise<boolean>> => async (dispatch, getState) => {
  const { id, uniqueID, items } = getState().ticket;
  const { ITEMS = [], savedItems = [] } = dispatch(fetchTicket(uniqueID ?? "")) ?? {};
  const isOwn = (line: LineItem) => isIn(items)(line) || isMissing(ITEMS)(line); // it may have been taken off since
  const isDeleted = !id || (await deleteTicket(id, [...items, ...savedItems.filter(isOwn)]));
  dispatch(forgetUnsaved(uniqueID)); // earlier, it would look in checkout as if another register had changed it
  return isDeleted;
};

/** Nothing that was changed here is wanted any more. */
export const forgetUnsaved =
  (uniqueID: string | null): Thunk =>
  (dispatch, getState) => {
    dispatch(updateUnsaved(remove(getState().tickets.unsaved, ({ id }) => id === uniqueID)));
    dispatch(changeRecord(uniqueID ?? "", asSaved));
  };

/**
 * Deletes an order that the kitchen got before its payment, and that nobody will pay. Where another register has added to
 * it, only these lines go. False: it was refused, and the kitchen goes on with it. Rejects when nobody answers.
 */
export async function deleteTicket(id: number, lines: LineItem[]): Promise<boolean> {
  try {
    const { ITEMS = [] } = (await lookUpTicket(id)) ?? {};
    const own = ITEMS.filter(isIn(lines));
    if (findOtherGoods({ ITEMS }, lines).length > 0) await Promise.all(own.map((line) => removeItem(id, line.ID)));
    else await request(`tickets/${id}`, "DELETE", {});
    return true;
  } catch (failure) {
    if (isRefusal(failure)) return false;
    throw failure;
  }
}
