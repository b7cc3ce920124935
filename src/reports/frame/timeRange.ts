import { officeTime } from "@/backoffice/officeTime";
import { MINUTE, type Time } from "@/records/common";
import { closeModals } from "@/ui/dialogs/alerts";
import { showFilterModal } from "@/ui/dialogs/showFilterModal";
import { showDateRangeModal } from "@/ui/pickers/showDateRangeModal";
import { dayjs } from "@/values/dates";

export interface Range {
  start: Time;
  end: Time;
}

/** This day, week or month, or the one before. Weeks run from Sunday. */
const whole = (unit: "day" | "week" | "month", ago: number) => (): Range => {
  const moment = dayjs(officeTime()).subtract(ago, unit);
  return { start: +moment.startOf(unit), end: +moment.endOf(unit) };
};

const RANGES = [
  { id: "today", label: "Today", choose: whole("day", 0) },
  { id: "yesterday", label: "Yesterday", choose: whole("day", 1) },
  { id: "week", label: "This Week", choose: whole("week", 0) },
  { id: "lastWeek", label: "Last Week", choose: whole("week", 1) },
  { id: "month", label: "This Month", choose: whole("month", 0) },
  { id: "lastMonth", label: "Last Month", choose: whole("month", 1) },
  { id: "custom", label: "Custom Range", choose: askForCustomRange },
];

/** Its times are whole minutes. To end with a day's last one is to mean all of that day, and all of its sales. */
async function askForCustomRange(current: Range): Promise<Range | null> {
  const range = await showDateRangeModal(current);
  if (!range) return null;
  const endOfDay = +dayjs(range.end).endOf("day");
  return endOfDay - range.end < MINUTE ? { ...range, end: endOfDay } : range;
}

/** Resolves with nothing when the user has chosen none. */
export async function askForRange(current: Range): Promise<Range | null | undefined> {
  const options = { label: "Select Report Range", isSingleSelect: true };
  const [entry] = await showFilterModal<(typeof RANGES)[number]>(RANGES, [], options);
  const range = await entry?.choose(current);
  closeModals();
  return range;
}
