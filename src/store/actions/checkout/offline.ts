import { request } from "@/backoffice/request";
import { prepareRsa } from "@/platform/rsa";
import type { OfflineCrypt } from "@/records/checkout";
import type { Thunk } from "@/store/reducer";
import { updateOffline, updateOfflineCrypt } from "@/store/slices/offline";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";

/** Gets the key that cards keyed offline are encrypted with. Without an answer the one held stays. */
export const loadOfflineCrypt = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { crypt = null, forceMode = false } = getState().offline; // an older version hasn't saved them
  dispatch(updateOffline({ crypt, forceMode }));
  prepareRsa().catch(ignore);
  whileBound(getState, request<OfflineCrypt>("crypt/vorerozu", "GET")).then(
    (key) => dispatch(updateOfflineCrypt(key)),
    () => {},
  );
};
