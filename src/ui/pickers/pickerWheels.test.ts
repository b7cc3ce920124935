/*
 * Checks the wheels without drawing them: which entries they open on for a value, and which value
 * comes out after one is turned. Both helpers go through `pickerKind`, whose day and year wheels
 * are built from the current date, so the clock is pinned to March 10, 2025.
 */
import { type PickerOptions, pickerKind } from "./pickerWheels";

/** The labels that the wheels of a picker open on. */
const shown = (options: PickerOptions, value: unknown) =>
  pickerKind(options).wheels.map((wheel) => wheel.entries[wheel.positionOf(value)]?.label);

/** The value after one wheel was turned to an entry. */
function turn(options: PickerOptions, value: unknown, name: string, label: string) {
  const { wheels, read } = pickerKind(options);
  // The other wheels stay where they opened, so their rounding goes into the answer too.
  const positions = wheels.map((wheel) =>
    wheel.name === name ? wheel.entries.findIndex((entry) => entry.label === label) : wheel.positionOf(value),
  );
  return read(positions, value);
}

const at = (month: number, day: number, hour = 0, minute = 0) => new Date(2025, month - 1, day, hour, minute).getTime();

beforeEach(() => jest.useFakeTimers({ now: at(3, 10, 8) }));
afterEach(() => jest.useRealTimers());

// Minute 58 in steps of 5 rounds to position 12 and is clamped to 11, "55". The day wheel runs
// from 16 days before today to 15 after; a year that is missing shows the first, 2025 - 16 = 2009.
test.each<[PickerOptions, unknown, string[]]>([
  [{ type: "DATETIME" }, at(3, 10, 15, 7), ["Today", "3", "05", "PM"]],
  [{ type: "DATETIME" }, at(3, 9, 0, 58), ["Yesterday", "12", "55", "AM"]],
  [{ type: "TIME" }, at(3, 10, 12, 52), ["12", "50", "PM"]],
  [{ type: "TIME", minuteInterval: 15 }, at(3, 10, 12, 52), ["12", "45", "PM"]],
  [{ type: "TIME_SECONDS" }, "12:00 AM", ["12", "00", "AM"]],
  [{ type: "DATE" }, at(1, 1), ["Sat Feb 22nd"]],
  [{ type: "DATE" }, at(6, 1), ["Tue Mar 25th"]],
  [{ type: "MONTH" }, new Date(1990, 4, 5).getTime(), ["May", "2009"]],
  [{ type: "MONTH" }, null, ["March", "2025"]],
  [{ data: [{ label: "None", value: 0 }] }, 7, ["None"]],
])("%j opens for %j on %j", (options, value, labels) => {
  expect(shown(options, value)).toEqual(labels);
});

// Opening at 15:07 puts the minutes on 05, so hour 4 with PM gives 16:05.
test.each<[PickerOptions, unknown, string, string, unknown]>([
  [{ type: "DATETIME" }, at(3, 10, 15, 7), "Hour", "4", at(3, 10, 16, 5)],
  [{ type: "TIME" }, at(1, 2, 9, 30), "AM or PM", "PM", at(1, 2, 21, 30)],
  [{ type: "TIME_SECONDS" }, "12:00 AM", "Minute", "30", "12:30 AM"],
  [{ type: "MONTH" }, at(3, 10), "Month", "June", at(6, 1)],
  [{ type: "WEEK_INTERVAL" }, 1, "Interval", "Every Third Week (3)", 3],
])("%j at %j, with the wheel %s turned to %s", (options, value, name, label, answer) => {
  expect(turn(options, value, name, label)).toBe(answer);
});
