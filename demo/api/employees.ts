// Who stands at the register, and what they may do.

import { isEmployeePermitted } from "@/records/permissions";
import type { Call, Routes } from "../call";
import { byPin, findEmployee, isManager } from "../office/staff";

/** The employee with the typed PIN, if one of the permissions is theirs. */
function permitted({ office, text, list }: Call) {
  const employee = byPin(office, text("PIN"));
  return isEmployeePermitted(employee, list<string>("PERMISSIONS")) ? employee!.ID : null;
}

export const employeeRoutes: Routes = {
  /** Only a registered device may ask. */
  "POST employees/device/pin": ({ office, device, text }) => device && findEmployee(office, text("PIN")),
  "POST permissions/employee/checkadmin": (call) => permitted(call) !== null,
  "POST permissions/employee": permitted,
  "GET employees/pin/:pin": ({ office, param }) => {
    const employee = findEmployee(office, param("pin"));
    return { ...employee, ROLES: employee.EMPLOYEE_ROLES };
  },
  "GET employeeroles/employee/pin/:pin": ({ office, param, account }) => {
    const found = findEmployee(office, param("pin"));
    // A manager works at every location, the others at the first.
    const employee = { ...found, LOCATIONS: account.LOCATIONS.slice(0, isManager(found) ? undefined : 1) };
    return { employee, roles: employee.EMPLOYEE_ROLES.map((Employee_Roles) => ({ Employee_Roles })) };
  },
};
