import { request } from "@/backoffice/request";
import { prepareRsa } from "@/platform/rsa";
import type { OfflineCrypt } from "@/records/checkout";
import type { Thunk } from "@/store/reducer";
import { updateOfflineCrypt } from "@/store/slices/offline";
import { storeReply } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { keepAsking } from "@/values/keepAsking";

/** Gets the key that cards keyed offline are encrypted with. Until an answer comes, the one held stays. */
export const loadOfflineCrypt = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  prepareRsa().catch(ignore);
  const { device } = getState().auth;
  const load = () => dispatch(storeReply(request<OfflineCrypt>("crypt/vorerozu"), updateOfflineCrypt));
  keepAsking(load, () => getState().auth.device === device);
};
