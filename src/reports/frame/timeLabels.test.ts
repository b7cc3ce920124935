/*
 * Checks both labellers against fixed dates, built in the machine's local time. The first table
 * pins the clock to 2 PM on March 11th, since Today and Yesterday depend on it.
 */
import { getTimeLabel, timeFrameToLabel } from "./timeLabels";

/**
 * Months count from 0, so 2 is March. A day past the end rolls over: march(32) is the first of
 * April.
 */
const march = (day: number, hour = 0) => +new Date(2024, 2, day, hour);

test.each([
  [march(11), march(12) - 1, "Today"],
  [march(10), march(11) - 1, "Yesterday"], // in America it had 23 hours
  [march(5), march(6) - 1, "03/05/24"],
  [march(1), march(32) - 1, "03/01/24 - 03/31/24"],
  [march(11, 9), march(11, 17), "Today 9:00 AM - 5:00 PM"],
  [march(10, 9), march(10, 17), "Mar 10th 9:00 AM - 5:00 PM"],
  [march(5), march(6), "03/05/24 12:00 AM - 03/06/24 12:00 AM"],
])("the range %d to %d is called %s", (start, end, label) => {
  jest.useFakeTimers({ now: march(11, 14) });
  expect(getTimeLabel({ start, end })).toBe(label);
});

// Week 202405: January 4th 2024 is a Thursday, so week 1 starts on 1/1 and week 5 four weeks
// later, on 1/29.
test.each([
  ["TIMESPAN", {}, "3/1 - 3/7"],
  ["DAY", { DAY: "2024-03-05" }, "3/5"],
  ["WEEK", { WEEK: 202405 }, "1/29 - 2/4"],
  ["WEEK", { WEEK: "202352" }, "12/25 - 12/31"],
  ["WEEK", { WEEK: 202601 }, "12/29 - 1/4"],
  ["WEEK", { WEEK: 202053 }, "12/28 - 1/3"],
  ["MONTH", { MONTH: "02-2024" }, "February"],
  ["MONTH", {}, ""],
] as const)("the %s %j is headed %j", (frame, period, label) => {
  expect(timeFrameToLabel(period, march(1), march(7), frame)).toBe(label);
});
