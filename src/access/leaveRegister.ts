import { closeListeners } from "@/realtime/setupListeners";
import { getStore } from "@/running";
import { emptyDisplay } from "@/store/actions/devices/display";
import { executeLogout, resetStore } from "@/store/actions/session/session";
import { ignore } from "@/values/ignore";
import { showLanding } from "./showLanding";

/** Signs the device out at once: no question is asked, and nothing waits for the back office. */
export function executeForceLogout(): void {
  getStore()!.dispatch(emptyDisplay());
  // The request takes the credentials of this moment, before the store forgets them.
  getStore()!.dispatch(executeLogout(true)).catch(ignore);
  leaveRegister();
}

/** Back to the landing page, with an empty store. */
export function leaveRegister(): void {
  closeListeners();
  showLanding();
  getStore()!.dispatch(resetStore());
}
