import { getAuthenticationToken } from "@/backoffice/config";
import {
  BACKDOOR_AUTH,
  BACKDOOR_PHONE_NUMBER,
  BACKDOOR_TOKEN,
  LOCAL_STORAGE_DEVICE_TOKEN,
} from "@/backoffice/constants";
import { request } from "@/backoffice/request";
import { isRefusal, passRefusal } from "@/backoffice/transport";
import { device } from "@/platform/device";
import { secureStorage } from "@/platform/secureStorage";
import { setAside, takeAside } from "@/store/asides";
import { confirmAlert } from "@/store/confirmAlert";
import { RESET_STORE, type RootState, type Thunk } from "@/store/reducer";
import { isEmpty, joinQueues } from "@/store/savedQueue";
import { type Account, updateAuthCredentials } from "@/store/slices/auth";
import { updateAnnouncedSends } from "@/store/slices/hardware";
import { updateOffline } from "@/store/slices/offline";
import { type SetupState, updateSetupInformation } from "@/store/slices/setup";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import { leaveKitchenOrder } from "../cart/kitchenOrder";
import { leaveSale } from "../checkout/journal/settleSales";

/**
 * Completes the sign-in with the code of the text message. Rejects with "CODE_INVALID", "INSUFFICIENT_PERMISSION" or
 * what the back office answered.
 */
export const executeLogin =
  (code: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { phone, unique } = getState().entry;
    // App reviewers sign in without a text message, in builds that configure it.
    const isReviewer = !!BACKDOOR_PHONE_NUMBER && phone === BACKDOOR_PHONE_NUMBER;
    if (isReviewer && code !== BACKDOOR_TOKEN) return Promise.reject("CODE_INVALID");
    const CLIENT = { NAME: device.name, INFO: device.description, TYPE: device.os === "android" ? 1 : 0 };
    const token = isReviewer
      ? BACKDOOR_AUTH!
      : await request<string>("login/complete", "POST", { UNIQUE: unique, TOKEN: code, CLIENT });
    await dispatch(updateAuthToken(token));
    await dispatch(loadSetupInformation());
  };

export const updateAuthToken =
  (token: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    await secureStorage.set(getAuthenticationToken(), token);
    dispatch(updateAuthCredentials({ token }));
  };

/** Loads the account and the locations that it may bind this device to. Refused or without any, it may not. */
export const loadSetupInformation = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  type Reply = { account: Account | null; locations: SetupState["locations"] } | undefined;
  const reply = await whileBound(getState, request<Reply>("partner/partners")).catch(passRefusal);
  if (!reply?.locations?.length) return Promise.reject("INSUFFICIENT_PERMISSION");
  dispatch(updateAuthCredentials({ account: reply.account }));
  dispatch(updateSetupInformation({ locations: reply.locations }));
};

/**
 * Signs out at the back office and forgets the stored credentials. Whoever calls it empties the store and shows the
 * landing page. Forced, it asks nothing and works without the back office, too.
 */
export const executeLogout =
  (force = false): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!force) {
      await confirmAlert("Log out?", `Are you sure you want to logout?${await dispatch(describeLogout())}`);
    }
    const { token } = getState().auth;
    if (!BACKDOOR_AUTH || token !== BACKDOOR_AUTH) {
      // Forced, the store is emptied at once: the request has to leave with its credentials before anything waits.
      const answer = request("logout", "POST", {});
      await (force ? answer.catch(ignore) : answer);
    }
    await secureStorage.remove(getAuthenticationToken());
    await secureStorage.remove(LOCAL_STORAGE_DEVICE_TOKEN);
  };

/** Empties the store. What was sold here offline stays on the device, for when it serves this location again. */
export const resetStore = (): Thunk => (dispatch, getState) => {
  const queue = joinQueues([getState().offline]);
  const home = fetchHome(getState());
  if (!isEmpty(queue) && home !== undefined) setAside(home, queue).catch(ignore); // the user is told there
  dispatch({ type: RESET_STORE });
  // The sale under way is over, also for what is remembered of it beside the state.
  dispatch(leaveKitchenOrder({ isOver: false }));
  dispatch(leaveSale());
  if (!isEmpty(queue) && home === undefined) dispatch(updateOffline(queue)); // it goes to the location that comes next
};

/** A customer display that the back office has switched off forgets everything, too. */
export const resetDisplay = resetStore;

/** From now on this device speaks as the one that the token names, and sends what it once sold at that location. */
export const bindDevice =
  (device: string, location: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const home = fetchHome(getState());
    if (home !== undefined && home !== location) {
      // Loading the new location doesn't replace all of the old one: its cart, its drawers and its slips would stay.
      const { auth, setup } = getState();
      dispatch(resetStore());
      dispatch(updateAuthCredentials({ token: auth.token, account: auth.account }));
      dispatch(updateSetupInformation(setup));
    }
    dispatch(updateAuthCredentials({ device, location }));
    dispatch(updateOffline({ location }));
    dispatch(updateAnnouncedSends(null));
    await takeAside(location, (queue) => {
      const { auth, offline } = getState();
      if (auth.location !== location) throw new Error("The device was bound anew meanwhile");
      dispatch(updateOffline({ ...joinQueues([queue, offline]), dirty: true }));
    });
  };

/** A change of the update channel clears the sign-in, but not the location's records. */
const fetchHome = ({ auth, shop, offline }: RootState) => auth.location ?? offline.location ?? shop.location?.ID;

/** How long the question waits for the back office, in milliseconds. */
const PATIENCE = 2000;

const OUTAGE = "There is no internet. Until it is back, nobody can sign in again, and this device can't sell.";

/** For every question before a sign-out: what it would cost now; nothing when that is nothing. */
export const describeLogout = (): Thunk<Promise<string>> => async (dispatch, getState) => {
  const { connected, isSignedOut } = getState().hardware;
  const answer = () => request("partner/valid/v2").then(() => true, isRefusal);
  // A signed-out device counts as offline, whatever its line does, and a line may have died a moment ago.
  const isOnline =
    (connected || isSignedOut) && (await Promise.race([answer(), asyncTimeout(PATIENCE).then(() => false)]));
  return `${isOnline ? "" : `\n\n${OUTAGE}`}${dispatch(describeUnsent())}`;
};

/** The sales and punches that still wait to be sent; nothing when all are. */
export const describeUnsent =
  (until = "it is set up for this location again"): Thunk<string> =>
  (_, getState) => {
    const { tickets, timecards } = getState().offline;
    const count = tickets.length + timecards.length;
    if (count === 0) return "";
    const name = ({ length }: unknown[], noun: string) => length > 0 && `${length} ${noun}${length > 1 ? "s" : ""}`;
    const waiting = [name(tickets, "sale"), name(timecards, "time stamp")].filter(Boolean).join(" and ");
    const [have, stay] = count === 1 ? ["has", "It stays"] : ["have", "They stay"];
    return `\n\n${waiting} ${have} not been sent yet. ${stay} on this device until ${until}.`;
  };

/** Whether this device is paired as a customer display. */
export const isDisplay = (): Thunk<boolean> => (_, getState) => {
  const { secret, display } = getState().auth;
  return secret !== null && display !== null;
};
