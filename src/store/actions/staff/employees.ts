import { isRefusal } from "@/backoffice/transport";
import type { Employee } from "@/records/shop";
import type { Thunk } from "@/store/reducer";
import { joinReading } from "../session/readLocation";

/**
 * No event tells who was hired, let go, renamed or given another PIN, and without a connection the register knows its
 * list alone. So it compares that with what the back office answers about a PIN, and reads it anew where they differ.
 */
export const compareEmployee =
  (pin: string, answer: Promise<Pick<Employee, "ID" | "FULL_NAME"> | null | undefined>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      const owner = await answer.catch((failure) => (isRefusal(failure) ? null : Promise.reject(failure)));
      const known = getState().management.employees.find(({ PIN }) => String(PIN) === pin);
      if (known?.ID !== owner?.ID || known?.FULL_NAME !== owner?.FULL_NAME) await dispatch(joinReading());
    } catch {
      // Nobody answers: the next PIN tells.
    }
  };
