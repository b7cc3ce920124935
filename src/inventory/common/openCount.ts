import { officeTime } from "@/backoffice/officeTime";
import { systemAlert } from "@/platform/alert";
import { HOUR } from "@/records/common";
import type { Count } from "@/store/slices/counting";
import { dayjs } from "@/values/dates";

/**
 * Goes on with a count that was left. After an hour it may be forgotten, and sent it would undo what was sold since; one
 * that had no answer may have been booked.
 */
export function openCount(count: Count, open: () => void, end: (count: Count) => void): void {
  const last = Math.max(0, ...Object.values(count.rows).map(({ time }) => time));
  if ((officeTime() - last < HOUR && !count.sent) || !last) {
    open();
    return;
  }
  const startOver = () => {
    end(count);
    open();
  };
  systemAlert("Unfinished Count", `You left a count at ${dayjs(last).format("h:mm A, MMM D")}.`, [
    { text: "Go On", onPress: open },
    { text: "Start Over", style: "destructive", onPress: startOver },
  ]);
}
