import { DAY, type Time } from "@/records/common";
import { COLORS } from "@/ui/colors";
import { dayjs } from "@/values/dates";

/** How long a card has been held. From the day before yesterday on, whole days of 24 hours count. */
export function paymentAge(paid: Time, now: Time): { label: string; color: string } {
  const today = dayjs(now);
  if (paid > now || today.isSame(paid, "day")) return { label: "Today", color: COLORS.TAVE_MAIN };
  if (today.subtract(1, "day").isSame(paid, "day")) return { label: "Yesterday", color: COLORS.SOON_ORANGE };
  const days = Math.floor((now - paid) / DAY);
  return days > 1
    ? { label: `${days} days ago`, color: COLORS.SCHEDULE_RED }
    : { label: "1 day ago", color: COLORS.SOON_ORANGE };
}
