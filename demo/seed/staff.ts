import { HOUR } from "@/records/common";
import type { Employee } from "@/records/shop";
import type { BreakOption, Shift, Timesheet } from "@/records/staff";

export const exampleTimesheet = (employee: Employee, now = Date.now(), more: Partial<Timesheet> = {}): Timesheet => ({
  ID: 200 + employee.ID,
  EMPLOYEE_ID: employee.ID,
  FULL_NAME: employee.FULL_NAME,
  ROLE_ID: employee.EMPLOYEE_ROLES[0]?.ROLE_ID ?? 0,
  ROLE_NAME: employee.EMPLOYEE_ROLES[0]?.ROLE_NAME ?? "",
  RATE: employee.EMPLOYEE_ROLES[0]?.RATE ?? 0,
  DATE_START: now - 2 * HOUR,
  DATE_END: null,
  AMOUNT_MINUTES: 120,
  AMOUNT_TIPS: 0,
  AMOUNT_TIPS_PAYED: 0,
  DATE_BLESSED: null,
  APPROVED: 0,
  BREAKS: [],
  DELIVERY: 0,
  ...more,
});

export const exampleShift = (employee: Employee, now = Date.now()): Shift => ({
  EMPLOYEE_ID: employee.ID,
  EMPLOYEE_ROLE_ID: employee.EMPLOYEE_ROLES[0]?.ID ?? 0,
  DATE_START: now - 2 * HOUR,
  DATE_END: now + 6 * HOUR,
});

export const exampleBreakOptions: BreakOption[] = [
  { ID: 1, NAME: "Rest", AMOUNT_MINUTES: 10, IS_PAID: 1 },
  { ID: 2, NAME: "Lunch", AMOUNT_MINUTES: 30, IS_PAID: 0 },
];
