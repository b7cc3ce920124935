/*
 * Checks how far `liftTags` raises the tags of pins that stand close together, and that closer
 * zoom brings them down.
 */
import { liftTags } from "./liftTags";

// At the equator, a dot to a degree's thousandth.
const region = { latitude: 0, longitude: 0, latitudeDelta: 1, longitudeDelta: 1 };
const map = { width: 1000, height: 1000 };
const pin = (north: number, east: number, rows = 1) => ({
  at: { latitude: north / 1000, longitude: east / 1000 },
  rows,
});

// In the second case the southern pin is placed first: its tag, at 26 to 60, would cover the
// other's point at 40 to 66, so it rises by 40. The northern tag then goes from 66 to 100, by 34.
test.each([
  ["far apart, none rises", [pin(0, 0), pin(60, 0), pin(0, 160)], [0, 0, 0]],
  ["a tag rises over its neighbour's pin, whose own rises over that", [pin(40, 50), pin(0, 0)], [34, 40]],
  ["over a whole stack, and over one that has risen", [pin(0, 0, 2), pin(10, 0), pin(20, 0)], [20, 74, 98]],
  ["over what has no tag, such as the café", [pin(0, 0), pin(30, 0, 0)], [30, 0]],
  ["not out of sight", [pin(0, 0, 12), pin(10, 0)], [10, 0]],
])("%s", (_, pins, lifts) => expect(liftTags(pins, region, map)).toEqual(lifts));

test("tags come down again when the map is zoomed in", () => {
  // At a tenth of the degrees, the pins are 500 dots apart sideways instead of 50, more than a
  // tag's width.
  const close = { ...region, latitudeDelta: 0.1, longitudeDelta: 0.1 };
  expect(liftTags([pin(10, 50), pin(0, 0)], close, map)).toEqual([0, 0]);
});
