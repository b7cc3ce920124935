/*
 * Checks which taps `isStray` refuses, by feeding it made-up events while a fake clock is moved by
 * hand. The function remembers the last tap it let through, so the order of taps within a test is
 * part of the case, and a refused tap leaves that memory as it was.
 */
import { isStray } from "./strayTaps";

/**
 * `pageY` is fixed, so the distance between two taps is their difference in x. Without `detail`,
 * `isStray` assumes 2, as for a possible double tap.
 */
const tap = (currentTarget: string, pageX = 100, detail?: number, about?: Parameters<typeof isStray>[1]) =>
  isStray({ currentTarget, nativeEvent: { pageX, pageY: 50, detail } } as never, about);

let now = 0;
beforeEach(() => {
  now += 10_000; // long after the taps of the last test
  jest.useFakeTimers({ now });
});
afterEach(() => {
  // The spy on `performance.now` sits on the fake clock, so it comes off first.
  jest.restoreAllMocks();
  jest.useRealTimers();
});

// The limits are 350 ms and a reach of 24: x 104 is 4 away from the first tap and counts as the
// same place, x 200 doesn't. A `detail` of 1 shrinks the pause to 0.
test.each([
  ["what the first tap has brought under the finger", "option", 104, undefined, 150, true],
  ["the same in a browser, which counts the taps", "option", 104, 2, 150, true],
  ["the same thing again: two espressos", "tile", 104, undefined, 150, false],
  ["something else, quickly", "option", 200, undefined, 150, false],
  ["something else there, in good time", "option", 104, undefined, 400, false],
  ["something else there, by a second click that is none of two", "option", 104, 1, 150, false],
])("the second tap is on %s", (_what, target, x, detail, pause, expected) => {
  expect(tap("tile", 100, detail && 1)).toBe(false);
  jest.advanceTimersByTime(pause);
  expect(tap(target, x, detail)).toBe(expected);
});

test("who goes on tapping gets through", () => {
  // The first "Cash" comes 200 ms after "For Here" and is refused. The second is measured from
  // "For Here" again, now 400 ms ago, and passes; "$10.00" is then 200 ms behind that one.
  const taps = ["For Here", "Cash", "Cash", "$10.00"].map((target) => {
    jest.advanceTimersByTime(200);
    return tap(target);
  });
  expect(taps).toEqual([false, true, false, true]);
});

test("who goes back twice is taken back twice", () => {
  expect(tap("link of the cash step", 100, undefined, { purpose: "Back" })).toBe(false);
  jest.advanceTimersByTime(150);
  // The shared purpose stands in for the two different targets, so this counts as the same thing
  // tapped again.
  expect(tap("link of the payment step", 100, undefined, { purpose: "Back" })).toBe(false);
});

test("an impatient second tap doesn't hit what a slow answer has just brought", () => {
  tap("Billing");
  jest.advanceTimersByTime(1000);
  const shown = performance.now();
  jest.advanceTimersByTime(100);
  expect(tap("house account", 104, 1, { shown })).toBe(true);
  expect(tap("another", 200, 1, { shown })).toBe(false); // a hand that knows the way
  // "another" has become the last tap, so a new one at x 100 is needed for the next to lie near
  // it. 100 + 300 ms since `shown` is past the limit.
  tap("Billing");
  jest.advanceTimersByTime(300);
  expect(tap("house account", 104, 1, { shown })).toBe(false); // read by now
});

test("nobody means a row that was elsewhere a moment ago", () => {
  const moved = performance.now();
  jest.advanceTimersByTime(100);
  // A move counts at any distance from the last tap, and for a single click too.
  expect(tap("order", 700, 1, { moved })).toBe(true);
  jest.advanceTimersByTime(300);
  expect(tap("order", 700, 1, { moved })).toBe(false);
});

test("a tap that a busy browser comes to late is judged by when it was made", () => {
  const start = performance.now();
  const click = (currentTarget: string, after: number, detail: number) =>
    isStray({ currentTarget, nativeEvent: { pageX: 600, pageY: 50, detail, timeStamp: start + after } } as never);
  expect(click("To Go", 0, 1)).toBe(false);
  jest.setSystemTime(Date.now() + 900); // so long the next step takes to show
  expect(click("Card", 150, 2)).toBe(true);
  expect(click("Card", 800, 1)).toBe(true); // to hurry it
  // Sets the answer to "To Go" at 900. The clicks at 1000 are 100 ms behind it: too soon for a
  // count of 3, but a count of 1 has no pause to wait out.
  jest.spyOn(performance, "now").mockReturnValue(start + 900);
  jest.runAllTimers();
  expect(click("Card", 1000, 3)).toBe(true); // nobody has read it by then
  expect(click("Card", 1000, 1)).toBe(false);
});
