// Who stands at the register, what they may do, and the cash that they look after.

import { isEmployeePermitted } from "@/records/permissions";
import { type Call, Refusal, type Routes } from "../call";
import { byPin } from "../office/staff";

/** The employee with the typed PIN, if one of the permissions is theirs. */
function permitted({ text, list }: Call) {
  const employee = byPin(text("PIN"));
  return isEmployeePermitted(employee, list<string>("PERMISSIONS")) ? employee!.ID : null;
}

export const employeeRoutes: Routes = {
  "POST employees/device/pin": ({ text }) => {
    const employee = byPin(text("PIN"));
    if (!employee) throw new Refusal("EMPLOYEE_INVALID", "Nobody has this PIN");
    return employee;
  },
  "POST permissions/employee/checkadmin": (call) => permitted(call) !== null,
  "POST permissions/employee": permitted,

  "GET cashbox_management/:cursor": ({ office }) => office.drawers.list().reverse(),
  "GET cashboxManagement/active": ({ office, device }) =>
    office.drawers.find(({ DATE_CLOSE, DEVICE_ID }) => !DATE_CLOSE && (DEVICE_ID ?? device.ID) === device.ID) ?? null,
  "GET storebanks/v2/bulk/:cursor": () => [],
  /** Money put in or taken out; an amount of 0 says that the drawer was opened. */
  "POST cashbox/v2/:id": ({ office, param, number, body, tell }) => {
    const drawer = office.drawers.get(Number(param("id")));
    if (!drawer) throw new Refusal("RECORD_NOT_FOUND", "No such drawer");
    const employee = body.EMPLOYEE_PIN ? byPin(String(body.EMPLOYEE_PIN)) : null;
    if (employee === undefined) throw new Refusal("EMPLOYEE_INVALID", "Nobody has this PIN");
    const AMOUNT = number("AMOUNT");
    const event = {
      ID: office.db.next("payin"),
      AMOUNT,
      NOTES: String(body.NOTES ?? ""),
      FULL_NAME: employee?.FULL_NAME ?? null,
      DATE_SENT: Date.now(),
    };
    const CASH_REMAINING = (drawer.CASH_REMAINING ?? 0) + AMOUNT;
    office.drawers.put({ ...drawer, CASH_REMAINING, PAYINS: [...drawer.PAYINS, event] });
    tell("PAYIN_INSERT", { ...event, MANAGEMENT_ID: drawer.ID });
  },
};
