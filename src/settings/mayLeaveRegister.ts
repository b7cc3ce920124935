import { getStore } from "@/running";
import { describeLogout, describeUnsent } from "@/store/actions/session/session";
import { confirmAlert } from "@/store/confirmAlert";

/** For a change of the mode, after which the device is still set up for its location. */
export const UNTIL_REGISTER = "it is a register again";

/**
 * Only a register sends what was sold or clocked offline, and only with the internet can one be signed in again: whoever
 * leaves it at such a time is asked first.
 */
export async function mayLeaveRegister(until?: string): Promise<boolean> {
  const { dispatch } = getStore()!;
  const cost = until ? dispatch(describeUnsent(until)) : await dispatch(describeLogout());
  return (
    !cost || confirmAlert("Are You Sure?", `Are you sure you want to leave the register?${cost}`).catch(() => false)
  );
}
