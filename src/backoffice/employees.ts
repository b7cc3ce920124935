// Who is behind a PIN, and what they may do.
import type { EmployeeBehindPin, EmployeeLookup } from "@/records/shop";
import { getStore } from "@/running";
import type { Answer } from "./fillGaps";
import { request } from "./request";
import { refusalCode } from "./transport";

/** What the back office answers to a PIN that nobody has. */
const NOBODY = { success: false, error: "EMPLOYEE_INVALID", message: "EMPLOYEE_INVALID" };

/** The employee with this PIN, and their roles. Fails with the refusal EMPLOYEE_INVALID when there is none. */
export async function fetchEmployeeByPin(pin: string): Promise<EmployeeLookup> {
  const found = await askByPin<Partial<EmployeeLookup> | null>("employeeroles/employee/pin", pin);
  if (!found?.employee) throw NOBODY;
  return { employee: found.employee, roles: found.roles ?? [] };
}

/** The `ROLE_ID`s of the employee with this PIN. Fails as `fetchEmployeeByPin` does. */
export async function fetchRoleIdsByPin(pin: string): Promise<number[]> {
  const employee = await askByPin<EmployeeBehindPin | null>("employees/pin", pin);
  if (!employee) throw NOBODY;
  return (employee.ROLES ?? []).map(({ ROLE_ID }) => ROLE_ID);
}

/** Whether this one hasn't been let go, by the PIN that the device knows of them. While nobody says so, they haven't. */
export async function worksHere(id: number): Promise<boolean> {
  const known = getStore()
    ?.getState()
    .management.employees.find(({ ID }) => ID === id);
  return fetchEmployeeByPin(String(known?.PIN ?? "")).then(
    ({ employee }) => employee.ID === id,
    (failure) => refusalCode(failure) !== "EMPLOYEE_INVALID",
  );
}

/** Whatever was typed stays one part of the address. Encoding leaves dots as they are, and those would lead elsewhere. */
const askByPin = <Reply>(path: string, pin: string): Promise<Answer<Reply>> =>
  /^\.{0,2}$/.test(pin) ? Promise.reject(NOBODY) : request<Reply>(`${path}/${encodeURIComponent(pin)}`);

/** Whether the employee with this PIN holds one of the permissions. With none named, only a manager passes. */
export const checkAdmin = async (PIN: string, PERMISSIONS: string[]): Promise<boolean> =>
  Boolean(await request("permissions/employee/checkadmin", "POST", { PIN, PERMISSIONS }));

/** The same question, answered with the `ID` of whom the PIN is; null: they don't hold any. */
export const fetchPermitted = (PIN: string, PERMISSIONS: string[]) =>
  request<number | null>("permissions/employee/", "POST", { PIN, PERMISSIONS });

export const checkEmployee = async (pin: string, permissions: string[]): Promise<boolean> =>
  Boolean(await fetchPermitted(pin, permissions));
