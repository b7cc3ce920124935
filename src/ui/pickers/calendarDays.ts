import { getStore } from "@/running";
import { dayjs } from "@/values/dates";

/** The weekday that weeks start on: 0 is Sunday. */
const getStartDay = () => getStore()?.getState().reporting.startDay ?? 0;

/** Local midnight of the first day of a time's week. */
export function startOfWeek(time: number, startDay = getStartDay()): number {
  const day = dayjs(time).startOf("day");
  return day.subtract((day.day() - startDay + 7) % 7, "day").valueOf();
}

/** The seven days of a time's week, each as its local midnight. */
export const daysOfWeek = (time: number, startDay: number) => daysFrom(startOfWeek(time, startDay), 7);

/** The weeks that a month touches. */
export function weeksOfMonth(time: number, startDay: number): number[][] {
  const month = dayjs(time).startOf("month");
  const first = startOfWeek(month.valueOf(), startDay);
  const daysBefore = (month.day() - startDay + 7) % 7;
  const weeks = Math.ceil((daysBefore + month.daysInMonth()) / 7);
  return Array.from({ length: weeks }, (_, week) => daysFrom(dayjs(first).add(week, "week").valueOf(), 7));
}

const daysFrom = (first: number, count: number) =>
  Array.from({ length: count }, (_, offset) => dayjs(first).add(offset, "day").valueOf());

export interface DateRange {
  start: number;
  end: number;
}

/** The most days of one range that are marked as lying in it. */
export const RANGE_MAX = 730;

export const dayKey = (time: number) => dayjs(time).format("MM/DD/YY");

/** Each day that lies in a range, and which one: a later range takes the days it shares. */
export function markRanges<Range extends DateRange>(ranges: Range[]): Record<string, Range> {
  const marked: Record<string, Range> = {};
  for (const range of ranges) {
    for (const day of daysFrom(dayjs(range.start).startOf("day").valueOf(), RANGE_MAX)) {
      if (day > range.end) break;
      marked[dayKey(day)] = range;
    }
  }
  return marked;
}
