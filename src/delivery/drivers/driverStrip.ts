import type { Time } from "@/records/common";
import type { DriverRun } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import { dayjs } from "@/values/dates";

export interface StripEntry {
  driver: Timesheet;
  isOut: boolean;
  /** Where the driver is, with the time since which or until which. */
  status: string;
}

/** Whose turn it is: those in the store, who has waited longest first; then those on a run, who is due back first. */
export function lineUp(drivers: Timesheet[], runs: DriverRun[]): StripEntry[] {
  const newestFirst = [...runs].sort((a, b) => b.DATE_STARTED - a.DATE_STARTED);
  const entries = drivers.map((driver) => {
    const own = newestFirst.filter(({ EMPLOYEE_ID }) => EMPLOYEE_ID === driver.EMPLOYEE_ID);
    const entry = (isOut: boolean, words: string, time: Time | null) => {
      return { driver, isOut, time: time ?? Number.MAX_SAFE_INTEGER, status: time ? words + at(time) : "On Run" };
    };
    const open = own.find(isOut);
    if (open) return entry(true, "On Run - ETA ", open.DATE_ESTIMATE);
    if (own[0]) return entry(false, "In Store - Arrived at ", own[0].DATE_ARRIVED);
    return entry(false, "In Store - Clocked in ", driver.DATE_START);
  });
  return entries.sort((a, b) => Number(a.isOut) - Number(b.isOut) || a.time - b.time);
}

export const isOut = (run: DriverRun) => run.DATE_ARRIVED == null;

const at = (time: Time) => dayjs(time).format("hh:mma");
