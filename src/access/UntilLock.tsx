import { getContentContainer } from "@/running";
import { openSheets } from "@/ui/dialogs/openSheets";
import { useHandover } from "@/ui/fields/useHandover";

/**
 * Stands beside whatever a PIN has opened, for as long as that is open, and ends it when the register locks or changes
 * hands: whoever comes next hasn't given that PIN.
 *
 *     {isAdmitted && <UntilLock end={leaveScreen} />}
 */
export function UntilLock({ end }: { end: () => void }) {
  useHandover(end);
  return null;
}

/** For the register, with the screen's dialogs: they lie above every screen. The lock itself stays. */
export function leaveScreen(): void {
  for (const sheet of openSheets()) sheet.goBack();
  getContentContainer()?.navigate("Main", { screen: "Register" });
}
