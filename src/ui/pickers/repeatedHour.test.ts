/** @jest-environment ./tests/newYork.js */
import { pickerKind } from "./pickerWheels";

/** In UTC: New York's clocks go back from 2:00 to 1:00 at 06:00. */
const at = (hour: number, minute: number) => Date.UTC(2026, 10, 1, hour, minute);

// Both 1:30s look alike on the wheels, so only the value before tells them apart: minute 45 gives
// 05:45 UTC after the first and 06:45 after the second.
test.each([
  ["the first 1:30", at(5, 30), "Minute", 45, at(5, 45)],
  ["the second 1:30", at(6, 30), "Minute", 45, at(6, 45)],
  ["the second 1:30", at(6, 30), "Hour", 3, at(8, 30)],
  ["the first 1:30", at(5, 30), "Hour", 12, at(4, 30)],
])("%s, with another %s", (_, before, name, turned, after) => {
  const { wheels, read } = pickerKind({ type: "TIME", minuteInterval: 1 });
  // Hour 12 stands at position 0, hence the remainder.
  const positions = wheels.map((wheel) =>
    wheel.name === name ? turned % (name === "Hour" ? 12 : 60) : wheel.positionOf(before),
  );
  expect(read(positions, before)).toBe(after);
});
