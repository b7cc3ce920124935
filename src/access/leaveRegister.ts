import { closeListeners } from "@/realtime/setupListeners";
import { getContentContainer, getStore } from "@/running";
import { executeLogout, resetStore } from "@/store/actions/session/session";
import { ignore } from "@/values/ignore";

/** Signs the device out at once: no question is asked, and nothing waits for the back office. */
export function executeForceLogout(): void {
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

export const showLanding = () =>
  getContentContainer()?.reset({ index: 0, routes: [{ name: "Entry", params: { screen: "Landing" } }] });
