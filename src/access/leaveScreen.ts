import { getContentContainer } from "@/running";
import { leaveSheets } from "@/ui/dialogs/openSheets";

/** For the register, with the screen's dialogs: they lie above every screen. The lock itself stays. */
export function leaveScreen(): void {
  leaveSheets();
  getContentContainer()?.navigate("Main", { screen: "Register" });
}
