import { leaveRegister } from "@/access/leaveRegister";
import type { WithActions } from "@/store/setupReduxConnection";

/** Loads menu and settings. A device that the back office has removed is no kiosk any more. Never fails. */
export async function refreshKiosk(actions: WithActions["actions"]): Promise<void> {
  if (!(await actions.loadKiosk())) leaveRegister();
}
