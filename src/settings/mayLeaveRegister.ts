import { getStore } from "@/running";
import { describeUnsentSales } from "@/store/actions/session/session";
import { confirmAlert } from "@/store/confirmAlert";

/** For a change of the mode, after which the device is still set up for its location. */
export const UNTIL_REGISTER = "it is a register again";

/** Only a register sends what was sold offline. While there are such sales, whoever leaves it is asked first. */
export async function mayLeaveRegister(until?: string): Promise<boolean> {
  const unsent = getStore()!.dispatch(describeUnsentSales(until));
  return (
    !unsent || confirmAlert("Unsent Sales", `Are you sure you want to leave the register?${unsent}`).catch(() => false)
  );
}
