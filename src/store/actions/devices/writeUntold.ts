import type { UnknownAction } from "@reduxjs/toolkit";
import type { Thunk } from "@/store/reducer";
import { storeReply } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";

/**
 * Stores the reply to a change that no event tells of. When that fails, it is read again: the reply alone may have been
 * lost, or another device may have changed it.
 */
export const writeUntold =
  <Reply>(reply: Promise<Reply>, store: (reply: Reply) => Thunk | UnknownAction): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await dispatch(storeReply(reply, store));
    } catch (failure) {
      dispatch(catchUp()).catch(ignore);
      throw failure;
    }
  };
