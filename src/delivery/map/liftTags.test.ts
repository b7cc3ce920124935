import { liftTags } from "./liftTags";

// At the equator, a dot to a degree's thousandth.
const region = { latitude: 0, longitude: 0, latitudeDelta: 1, longitudeDelta: 1 };
const map = { width: 1000, height: 1000 };
const pin = (north: number, east: number, rows = 1) => ({
  at: { latitude: north / 1000, longitude: east / 1000 },
  rows,
});

test.each([
  ["far apart, none rises", [pin(0, 0), pin(40, 0), pin(0, 160)], [0, 0, 0]],
  ["the northern one rises over its neighbour", [pin(10, 50), pin(0, 0)], [24, 0]],
  ["over a whole stack, and over one that has risen", [pin(0, 0, 2), pin(10, 0), pin(20, 0)], [0, 54, 78]],
  ["not out of sight", [pin(0, 0, 12), pin(10, 0)], [0, 0]],
])("%s", (_, pins, lifts) => expect(liftTags(pins, region, map)).toEqual(lifts));

test("tags come down again when the map is zoomed in", () => {
  const close = { ...region, latitudeDelta: 0.1, longitudeDelta: 0.1 };
  expect(liftTags([pin(10, 50), pin(0, 0)], close, map)).toEqual([0, 0]);
});
