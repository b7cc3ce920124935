/** Sets the clock, and leaves the timers alone. `jest.setSystemTime` moves it on, `jest.useRealTimers` ends it. */
export function fakeDate(now: number): void {
  const timers = [
    "setTimeout",
    "setInterval",
    "setImmediate",
    "clearTimeout",
    "clearInterval",
    "clearImmediate",
  ] as const;
  jest.useFakeTimers({ now, doNotFake: [...timers, "nextTick", "queueMicrotask", "performance", "hrtime"] });
}
