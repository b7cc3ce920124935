import { systemAlert } from "@/platform/alert";
import { getStore } from "@/running";
import { isLocked } from "./pinProtect";

/** For what the app finds out by itself. It waits until the register is unlocked; a kiosk's customer never reads it. */
export function tellCashier(...alert: [title: string, message?: string]): void {
  const store = getStore();
  if (store?.getState().auth.kiosk) return;
  if (!store || !isLocked()) return void systemAlert(...alert);
  const stop = store.subscribe(() => {
    if (isLocked()) return;
    stop();
    systemAlert(...alert);
  });
}
