import { request } from "@/backoffice/request";
import { onSignedOut } from "@/backoffice/transport";
import { closeListeners, setupListeners } from "@/realtime/setupListeners";
import { getStore } from "@/running";
import { updateSignedOut } from "@/store/slices/hardware";

/**
 * The back office may end the sign-in in the middle of the day. From then on the register sells as without a connection,
 * until somebody signs in again, or the sign-in counts after all. Gives the end of the watch.
 */
export function watchSignIn(): () => void {
  const { dispatch, getState } = getStore()!;
  let timer: ReturnType<typeof setInterval> | undefined;
  const check = async () => {
    if (getState().hardware.isSignedOut) {
      try {
        await request("partner/valid/v2");
      } catch {
        return;
      }
      dispatch(updateSignedOut(false));
      setupListeners(); // what happened meanwhile has to be read
    }
    clearInterval(timer);
  };
  const stopListening = onSignedOut((code, token) => {
    const { auth, hardware } = getState();
    if (auth.token !== token) return; // an answer for an earlier sign-in
    if (code === "DEVICE_INVALID") closeListeners(); // a removed device has no business with the café's orders
    if (hardware.isSignedOut) return;
    dispatch(updateSignedOut(true));
    timer = setInterval(check, 30_000);
  });
  return () => {
    stopListening();
    clearInterval(timer);
  };
}
