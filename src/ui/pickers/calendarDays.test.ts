/*
 * Checks the calendar's day arithmetic in local time: where weeks start, how many weeks a month
 * takes, and which range marks a day.
 */
import { dayKey, markRanges, RANGE_MAX, startOfWeek, weeksOfMonth } from "./calendarDays";

const at = (year: number, month: number, day: number, hour = 0) => new Date(year, month - 1, day, hour).getTime();

// March 9 and November 2, 2025 are Sundays on which US clocks change. Where they do, a start found
// by subtracting 24-hour days would miss midnight by an hour.
test("weeks start on the day set, also in the weeks when the clocks change", () => {
  for (const [month, day] of [
    [3, 12],
    [11, 5],
  ] as const) {
    expect(startOfWeek(at(2025, month, day, 15), 0)).toBe(at(2025, month, day - 3));
    expect(startOfWeek(at(2025, month, day, 15), 4)).toBe(at(2025, month, day - 6));
  }
});

// March 2025 begins on a Saturday: 6 days before it and 31 of its own make 37, which need 6 weeks.
test.each([
  ["4 weeks: 28 days from a first weekday on", at(2026, 2, 14), 0, 4, at(2026, 2, 1)],
  ["6 weeks: 31 days from a last weekday on", at(2025, 3, 1), 0, 6, at(2025, 2, 23)],
  ["6 weeks, from Monday on", at(2025, 3, 31), 1, 6, at(2025, 2, 24)],
])("a month takes %s", (_, time, startDay, count, first) => {
  const weeks = weeksOfMonth(time, startDay);
  expect(weeks).toHaveLength(count);
  expect(weeks[0]?.[0]).toBe(first);
});

// The long range starts at 9:00, yet January 1 is marked, as marking begins at that day's
// midnight. The short one replaces two entries and adds none, so the count stays at the limit.
test("a long range is marked for its first days only, and a later one takes the days they share", () => {
  const long = { start: at(2025, 1, 1, 9), end: at(2028, 1, 1) };
  const short = { start: at(2025, 1, 5), end: at(2025, 1, 6) };
  const marked = markRanges([long, short]);
  expect(Object.keys(marked)).toHaveLength(RANGE_MAX);
  expect([1, 5, 6, 7].map((day) => marked[dayKey(at(2025, 1, day))])).toEqual([long, short, short, long]);
});
