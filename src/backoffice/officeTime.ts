import type { Time } from "@/records/common";

/** What lies within is the time that a reply takes. */
const TRAVEL = 10_000;

/** How far this device's clock was ahead of the back office's, and when by that clock the app would have started. */
let noted = { lead: 0, start: 0 };
const startTime = () => Date.now() - performance.now();

/** Takes the `Date` of a reply, and when that was asked for. A browser may keep the date to itself. */
export function noteOfficeTime(date: string | null, asked: Time): void {
  const ahead = Date.now() - Date.parse(date ?? "");
  if (Number.isNaN(ahead) || Date.now() - asked > TRAVEL) return;
  noted = { lead: Math.abs(ahead) > TRAVEL ? ahead : 0, start: startTime() };
}

/**
 * Now, for what is compared with times that the back office has set: a tablet's clock may be wrong by hours. Once that
 * has been set right, or the tablet has slept, it counts as it is until the next reply.
 */
export const officeTime = (): Time => Date.now() - (Math.abs(startTime() - noted.start) < TRAVEL ? noted.lead : 0);
