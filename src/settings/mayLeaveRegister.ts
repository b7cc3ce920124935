import { getStore } from "@/running";
import { describeUnsent } from "@/store/actions/session/session";
import { confirmAlert } from "@/store/confirmAlert";

/** For a change of the mode, after which the device is still set up for its location. */
export const UNTIL_REGISTER = "it is a register again";

/** Only a register sends what was sold or clocked offline. While anything waits, whoever leaves it is asked first. */
export async function mayLeaveRegister(until?: string): Promise<boolean> {
  const unsent = getStore()!.dispatch(describeUnsent(until));
  const question = `Are you sure you want to leave the register?${unsent}`;
  return !unsent || confirmAlert("Not Sent Yet", question).catch(() => false);
}
