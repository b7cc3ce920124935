// Answers to a checklist. They reach the store by the back office's events.
import { listOf } from "./fillGaps";
import { request } from "./request";

/** The `ROLE_ID`s that may work on it. */
export const fetchChecklistRoles = async (checklist: number): Promise<number[]> =>
  (await listOf(request<{ ROLE_ID: number }[]>(`checklists/${checklist}/roles`))).map(({ ROLE_ID }) => ROLE_ID);

/** The PIN travels under a name that error reports don't know for a secret: never log this body. */
export const sendTick = (run: number, item: number, pin: string | null, CONTENT: string, NOTES: string) =>
  request(`checklists/instances/${run}/tick/${item}`, "POST", { EMPLOYEE_ID: pin, CONTENT, NOTES });

export const closeRun = (run: number, EMPLOYEE_PIN: string | null) =>
  request(`checklists/instances/${run}/close`, "POST", { EMPLOYEE_PIN });
