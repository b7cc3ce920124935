import { systemAlert } from "@/platform/alert";
import { getStore } from "@/running";
import { isLocked } from "./pinProtect";

/** For what the app finds out by itself. It waits until the register is unlocked; a kiosk's customer never reads it. */
export function tellCashier(title: string, message?: string, onRead?: () => void): void {
  const store = getStore();
  if (store?.getState().auth.kiosk) return;
  const show = () =>
    onRead ? systemAlert(title, message, [{ text: "OK", onPress: onRead }], onRead) : systemAlert(title, message);
  if (!store || !isLocked()) return void show();
  const stop = store.subscribe(() => {
    if (isLocked()) return;
    stop();
    show();
  });
}
