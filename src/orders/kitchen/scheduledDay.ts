import type { Time } from "@/records/common";
import { DAY } from "@/records/common";
import { COLORS } from "@/ui/colors";
import { dayjs } from "@/values/dates";

/** How far away the day of a scheduled order is. From the day after tomorrow on, whole days of 24 hours count. */
export function scheduledDay(date: Time, now: Time): { label: string; color: string } {
  const today = dayjs(now);
  // One of an earlier day only waits for its courier.
  if (date < now || today.isSame(date, "day")) return { label: "Today", color: COLORS.TAVE_MAIN };
  if (today.add(1, "day").isSame(date, "day")) return { label: "Tomorrow", color: COLORS.SOON_ORANGE };
  const days = Math.floor((date - now) / DAY);
  return days > 1
    ? { label: `${days} days`, color: COLORS.SCHEDULE_RED }
    : { label: `${days} day`, color: COLORS.SOON_ORANGE };
}
