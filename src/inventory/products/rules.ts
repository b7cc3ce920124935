import type { Time } from "@/records/common";
import type { InventoryRule } from "@/records/stock";
import { dayjs, getTimezoneMilliOffset } from "@/values/dates";

/** By a rule's `DAY`. */
export const DAY_NAMES = ["Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"];

/** The rows of each rule, the oldest rule and its first day first. */
export const groupRules = (rows: InventoryRule[]): InventoryRule[][] =>
  [...new Set(rows.map(({ ID }) => ID))]
    .sort((a, b) => a - b)
    .map((id) => rows.filter(({ ID }) => ID === id).sort((a, b) => a.DAY - b.DAY));

/** A time of day as a rule's `OFFSET`. It may be below 0, or more than a day. */
export function offsetOfTime(time: Time): number {
  const midnight = dayjs(time).startOf("day").toDate();
  return time - midnight.getTime() + getTimezoneMilliOffset(midnight);
}

/** When a rule runs today; once the clocks have changed, a rule near midnight may fall on the day beside it. */
export const timeOfOffset = (offset: number): Time =>
  dayjs().startOf("day").valueOf() + offset - getTimezoneMilliOffset(new Date());
