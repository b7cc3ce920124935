import { request } from "@/backoffice/request";
import type { Method } from "@/backoffice/transport";
import type { Thunk } from "@/store/reducer";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";

/**
 * Changes what no event tells of. When that fails, it is read again: the reply alone may have been lost, or another
 * device may have changed it.
 */
export const writeUntold =
  <Reply>(path: string, method: Method, body: object): Thunk<Promise<Reply>> =>
  async (dispatch, getState) => {
    try {
      return await whileBound(getState, request<Reply>(path, method, body));
    } catch (failure) {
      dispatch(catchUp()).catch(ignore);
      throw failure;
    }
  };
