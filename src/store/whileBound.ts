import type { UnknownAction } from "@reduxjs/toolkit";
import type { Answer } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import { fetchTicket } from "@/backoffice/tickets";
import type { TicketRecord } from "@/records/tickets";
import type { RootState, Thunk } from "./reducer";

/**
 * The reply, unless the device was signed out or bound anew while it was on its way: another location's records must
 * not land in the store. Hand in the request as it starts.
 */
export async function whileBound<Reply>(getState: () => RootState, reply: Promise<Reply>): Promise<Reply> {
  const { token, device, location } = getState().auth;
  const data = await reply;
  const now = getState().auth;
  if (now.token !== token || now.device !== device || now.location !== location) {
    throw new Error("The device was signed out or bound anew meanwhile");
  }
  return data;
}

/** Stores the reply, under the same condition. */
export const storeReply =
  <Reply>(reply: Promise<Reply>, store: (reply: Reply) => Thunk | UnknownAction): Thunk<Promise<void>> =>
  async (dispatch, getState) =>
    void dispatch(store(await whileBound(getState, reply)) as UnknownAction);

/** Reads what may be long, and take long. */
export const readWhole = <Reply>(getState: () => RootState, path: string): Promise<Answer<Reply>> =>
  whileBound(getState, request<Reply>(path, "GET", undefined, { isLong: true }));

/** A ticket as the back office has it. `fetchTicket` of the open tickets gives it as it is held here. */
export const askForTicket = (getState: () => RootState, id: number | string): Promise<TicketRecord> =>
  whileBound(getState, fetchTicket(id));
