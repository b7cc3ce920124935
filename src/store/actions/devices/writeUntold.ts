import type { UnknownAction } from "@reduxjs/toolkit";
import { request } from "@/backoffice/request";
import type { Method } from "@/backoffice/transport";
import type { Thunk } from "@/store/reducer";
import { storeReply } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";

/**
 * Changes what no event tells of, and stores the reply. When that fails, it is read again: the reply alone may have been
 * lost, or another device may have changed it.
 */
export const writeUntold =
  <Reply>(
    path: string,
    method: Method,
    body: object,
    store: (reply: Reply) => Thunk | UnknownAction,
  ): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await dispatch(storeReply(request<Reply>(path, method, body), store));
    } catch (failure) {
      dispatch(catchUp()).catch(ignore);
      throw failure;
    }
  };
