import { isRefusal, refusalCode } from "@/backoffice/transport";
import type { Employee } from "@/records/shop";
import { merge } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { storeManagement } from "@/store/slices/management";
import { joinReading } from "../session/readLocation";

/**
 * No event tells who was hired, let go, renamed or given another PIN, and without a connection the register knows its
 * list alone. So it compares that with what the back office answers about a PIN, and reads it anew where they differ.
 */
export const compareEmployee =
  (pin: string, answer: Promise<Pick<Employee, "ID" | "FULL_NAME"> | null | undefined>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      let isCertain = true; // any other refusal may be trouble of the back office's own
      const owner = await answer.catch((failure) => {
        if (!isRefusal(failure)) throw failure;
        isCertain = refusalCode(failure) === "EMPLOYEE_INVALID";
        return null;
      });
      const { employees } = getState().management;
      const known = employees.find(({ PIN }) => String(PIN) === pin);
      if (known?.ID === owner?.ID && known?.FULL_NAME === owner?.FULL_NAME) return;
      // At once: whoever was refused may pull the plug before the list has come.
      if (known && known.ID !== owner?.ID && isCertain) {
        dispatch(storeManagement({ employees: merge(employees, { ID: known.ID, PIN: "" }) }));
      }
      await dispatch(joinReading());
    } catch {
      // Nobody answers: the next PIN tells.
    }
  };
