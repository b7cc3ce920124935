import { request } from "@/backoffice/request";
import type { RootState } from "./reducer";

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

/** Reads what may be long, and take long. */
export const readWhole = <Reply>(getState: () => RootState, path: string): Promise<Reply> =>
  whileBound(getState, request<Reply>(path, "GET", undefined, { isLong: true }));
