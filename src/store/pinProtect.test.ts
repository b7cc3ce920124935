/*
 * Checks after how many idle milliseconds the register locks, and whether it locks at all. Each
 * case sets up a store from a partial state, which the functions under test then read through
 * `getStore`.
 */
import { setRunning } from "@/running";
import { inactivityPeriod, isLockable } from "./pinProtect";
import { setupStore } from "./setupStore";

const withState = (state: Parameters<typeof setupStore>[0]) => {
  setRunning({ store: null });
  setupStore(state);
};

test.each([
  ["60", 60],
  ["90s", 90],
  [undefined, 300],
  ["", 300],
  ["never", 300],
  ["0", 300], // at once would keep everybody from the setting that undoes it
  ["-5", 300],
  ["9999999", 2_147_483], // a browser's timer would fire at once
])("a duration of %j locks after %d seconds", (PIN_PROTECT_DURATION, seconds) => {
  withState({ shop: { deviceSettings: { PIN_PROTECT_DURATION } } });
  expect(inactivityPeriod()).toBe(seconds * 1000);
});

test("only a lock that some PIN can open is ever shown", () => {
  const shop = { deviceSettings: { PIN_PROTECT_POS: "1" } };
  withState({ shop });
  // The setting is on, but neither a connection nor a known employee could check a PIN.
  expect(isLockable()).toBe(false);
  withState({ shop, hardware: { connected: true } });
  expect(isLockable()).toBe(true);
  withState({ shop, management: { employees: [{} as never] } });
  expect(isLockable()).toBe(true);
  // A PIN could be checked here, but the setting is missing.
  withState({ hardware: { connected: true } });
  expect(isLockable()).toBe(false);
});
