// What more than one dialog of the time clock says.
import { isRefusal } from "@/backoffice/transport";
import { type Alert, tell, tellFailure } from "../common/tellFailure";
import { NOT_CHECKED } from "./ManagerModal";

/** Where to look after a punch that got no answer. */
export const THE_LIST = "the time clock's list";

export const STILL_DRIVING: Alert = [
  "Active Delivery Driver",
  "You must remove yourself from the driver screen before clock out!",
];
export const ON_BREAK: Alert = [
  "Employee on Break",
  "This employee is on a break and the break must end in order to clock out.",
];
export const NOT_CLOCKED_OUT: Alert = ["Clock Out Error", "There was an error clocking out this employee"];
const WRONG_PIN: Alert = ["Pin Invalid", "Pin does not match for this employee"];

export const PIN_NOT_CHECKED: Alert = ["PIN Not Checked", NOT_CHECKED];

/** Why a typed PIN may not act for an employee, by what the back office says of it. Null: it may. */
export const findPinProblem = (asked: Promise<boolean>): Promise<Alert | null> =>
  asked.then(
    (isAllowed) => (isAllowed ? null : WRONG_PIN),
    (failure) => (isRefusal(failure) ? WRONG_PIN : PIN_NOT_CHECKED),
  );

/** A swap is two punches. Who is left between them has to know, or works unpaid. */
export function tellSwapFailure(failure: unknown, isOut: boolean, other: Alert): undefined {
  const known: Record<string, Alert> = {
    DELIVERY_DRIVER_ACTIVE: STILL_DRIVING,
    OPEN_BREAK: ON_BREAK,
    PIN_INVALID: ["Invalid Pin", "Could not find an employee with this pin."],
  };
  if (!isOut) return tellFailure(failure, known, other, THE_LIST);
  const rest = isRefusal(failure)
    ? "but not clocked in to the new one. Please punch in again."
    : `and no answer came for the new one. Check ${THE_LIST}, and punch in if you are not on it.`;
  tell(["Swap Error", `You are clocked out of your old role, ${rest}`]);
}
