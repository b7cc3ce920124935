import type { Time } from "@/records/common";

/** The hour of the morning at which it begins: until then it is still the evening before. */
export const FIRST_HOUR = 5;

/** When the business day began: the last time that the clock on the wall showed five in the morning. */
export function startOfBusinessDay(now: Time): Time {
  const day = new Date(now);
  if (day.getHours() < FIRST_HOUR) day.setDate(day.getDate() - 1);
  return day.setHours(FIRST_HOUR, 0, 0, 0);
}

/** When that of the next date begins: of a moment in the night, not that of the same morning. */
export function startOfNextBusinessDay(now: Time): Time {
  const day = new Date(now);
  day.setDate(day.getDate() + 1);
  return day.setHours(FIRST_HOUR, 0, 0, 0);
}
