import { officeTime } from "@/backoffice/officeTime";
import type { Time } from "@/records/common";
import type { Period, TimeFrame } from "@/records/reports";
import { dayjs } from "@/values/dates";
import type { Range } from "./timeRange";

export function getTimeLabel(range: Range): string {
  const [start, end] = [dayjs(range.start), dayjs(range.end)];
  const isWhole = start.isSame(start.startOf("day")) && end.isSame(end.endOf("day"));
  const span = (from: string, to = from) => `${start.format(from)} - ${end.format(to)}`;
  if (!start.isSame(end, "day")) return span(isWhole ? "MM/DD/YY" : "MM/DD/YY h:mm A");
  if (start.isSame(dayjs(officeTime()), "day")) return isWhole ? "Today" : `Today ${span("h:mm A")}`;
  if (!isWhole) return span("MMM Do h:mm A", "h:mm A");
  return start.isSame(dayjs(officeTime()).subtract(1, "day"), "day") ? "Yesterday" : start.format("MM/DD/YY");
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
