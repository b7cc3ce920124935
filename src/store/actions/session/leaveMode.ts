import { updates } from "@/platform/updates";
import type { Thunk } from "@/store/reducer";
import { saveNow } from "@/store/savedState";
import { type AuthState, updateAuthCredentials } from "@/store/slices/auth";
import { asyncTimeout } from "@/values/wait";

/** The tablet comes back as the register that it also is. */
const startAgainWith =
  (credentials: Partial<AuthState>): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(updateAuthCredentials(credentials));
    await Promise.all([saveNow("auth"), asyncTimeout(250)]); // else it would come up in the same mode
    await updates.restart();
  };

export const leaveKiosk = () => startAgainWith({ kiosk: false });
export const leaveDisplay = () => startAgainWith({ display: null, secret: null });
