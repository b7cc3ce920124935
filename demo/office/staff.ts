// Who works here, and when.
import { exampleEmployees } from "@/records/examples";
import type { Call } from "../call";
import { exampleBreakOptions, exampleShift, exampleTimesheet } from "../seed/staff";

export const employees = Object.values(exampleEmployees);
export const byPin = (pin: string) => employees.find(({ PIN }) => PIN === pin);

export function staffCache(_: Call) {
  const now = Date.now();
  const { manager, barista, cook } = exampleEmployees;
  return {
    employees,
    timesheets: [manager, barista].map((employee) => exampleTimesheet(employee, now)),
    shifts: [manager, barista, cook].map((employee) => exampleShift(employee, now)),
    tipBuckets: [],
    breaks: [],
    breakOptions: exampleBreakOptions,
  };
}
