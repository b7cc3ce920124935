import type { Time } from "@/records/common";
import type { Period, TimeFrame } from "@/records/reports";
import { closeModals } from "@/ui/dialogs/alerts";
import { showFilterModal } from "@/ui/dialogs/showFilterModal";
import { showDateRangeModal } from "@/ui/pickers/showDateRangeModal";
import { dayjs } from "@/values/dates";

interface Range {
  start: Time;
  end: Time;
}

/** This day, week or month, or the one before. Weeks run from Sunday. */
const whole = (unit: "day" | "week" | "month", ago: number) => (): Range => {
  const moment = dayjs().subtract(ago, unit);
  return { start: +moment.startOf(unit), end: +moment.endOf(unit) };
};

const RANGES = [
  { id: "today", label: "Today", choose: whole("day", 0) },
  { id: "yesterday", label: "Yesterday", choose: whole("day", 1) },
  { id: "week", label: "This Week", choose: whole("week", 0) },
  { id: "lastWeek", label: "Last Week", choose: whole("week", 1) },
  { id: "month", label: "This Month", choose: whole("month", 0) },
  { id: "lastMonth", label: "Last Month", choose: whole("month", 1) },
  { id: "custom", label: "Custom Range", choose: (current: Range) => showDateRangeModal(current) },
];

/** Resolves with nothing when the user has chosen none. */
export async function askForRange(current: Range): Promise<Range | null | undefined> {
  const options = { label: "Select Report Range", isSingleSelect: true };
  const [entry] = await showFilterModal<(typeof RANGES)[number]>(RANGES, [], options);
  const range = await entry?.choose(current);
  closeModals();
  return range;
}

export function getTimeLabel(range: Range): string {
  const [start, end] = [dayjs(range.start), dayjs(range.end)];
  const isWhole = start.isSame(start.startOf("day")) && end.isSame(end.endOf("day"));
  const span = (from: string, to = from) => `${start.format(from)} - ${end.format(to)}`;
  if (!start.isSame(end, "day")) return span(isWhole ? "MM/DD/YY" : "MM/DD/YY h:mm A");
  if (start.isSame(dayjs(), "day")) return isWhole ? "Today" : `Today ${span("h:mm A")}`;
  if (!isWhole) return span("MMM Do h:mm A", "h:mm A");
  return start.isSame(dayjs().subtract(1, "day"), "day") ? "Yesterday" : start.format("MM/DD/YY");
}

/** The heading of a period's column. Its name is cut as a text: read as a date, it would be one of UTC. */
export function timeFrameToLabel({ DAY, WEEK, MONTH }: Period, start: Time, end: Time, frame: TimeFrame): string {
  const days = (...moments: dayjs.Dayjs[]) => moments.map((moment) => moment.format("M/D")).join(" - ");
  switch (frame) {
    case "TIMESPAN":
      return dayjs(start).isSame(end, "day") ? days(dayjs(end)) : days(dayjs(start), dayjs(end));
    case "DAY":
      return typeof DAY === "string" ? `${Number(DAY.slice(5, 7))}/${Number(DAY.slice(8, 10))}` : "";
    case "WEEK": {
      if (!WEEK) return "";
      const monday = mondayOf(Number(`${WEEK}`.slice(0, 4)), Number(`${WEEK}`.slice(4)));
      return days(monday, monday.add(6, "day"));
    }
    case "MONTH":
      return typeof MONTH === "string" ? dayjs(new Date(2000, Number(MONTH.slice(0, 2)) - 1)).format("MMMM") : "";
  }
}

/** Of an ISO week: the first one of a year holds the fourth of January. */
function mondayOf(year: number, week: number) {
  const fourth = dayjs(new Date(year, 0, 4));
  return fourth.add(7 * (week - 1) - ((fourth.day() + 6) % 7), "day");
}
