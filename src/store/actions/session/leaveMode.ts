import { updates } from "@/platform/updates";
import type { FrontDisplay } from "@/records/shop";
import type { Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { type AuthState, updateAuthCredentials, updateCodepushToken } from "@/store/slices/auth";
import { asyncTimeout } from "@/values/wait";
import { untilSettingsSaved } from "./saveSettings";

/** The tablet comes back as what these credentials make it. Rejects when they can't be stored: the user is told there. */
const startAgainWith =
  (credentials: Partial<AuthState>, wait = 250): Thunk<Promise<void>> =>
  async (dispatch) => {
    await dispatch(untilSettingsSaved()); // they need the credentials of now
    dispatch(updateAuthCredentials(credentials));
    await Promise.all([saveNow("auth"), asyncTimeout(wait)]); // else it would come up in the same mode
    await updates.restart();
  };

export const enterKiosk = () => startAgainWith({ kiosk: true });
export const leaveKiosk = () => startAgainWith({ kiosk: false });

export const becomeDisplay = ({ UNIQUE_ID, SECRET_ID }: FrontDisplay) =>
  startAgainWith({ display: UNIQUE_ID, secret: SECRET_ID });
export const leaveDisplay = () => startAgainWith({ display: null, secret: null });

/** Another channel's app may speak to another back office: the device signs in anew. */
export const changeUpdateChannel =
  (key: string): Thunk<Promise<void>> =>
  (dispatch) => {
    dispatch(updateCodepushToken(key));
    return dispatch(startAgainWith({ location: null, device: null, token: null }, 1000));
  };
