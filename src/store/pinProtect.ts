import { deviceSetting } from "@/records/settings";
import { getStore } from "@/running";

// The PIN lock lives on the screen. Whoever connects to the back office asks for it from below.
let showLock = () => {};

/** The lock names the way to itself while it is mounted. Returns the end of it. */
export function setPinProtect(show: () => void): () => void {
  showLock = show;
  return () => {
    if (showLock === show) showLock = () => {};
  };
}

/** Locks the register behind the employee PIN when that applies and nobody is signed in. */
export const showPinProtect = () => showLock();

/** Whether this register locks itself at all. Without a connection or known employees no PIN could open it again. */
export function isLockable(): boolean {
  const { shop, hardware, management } = getStore()!.getState();
  const canVerify = hardware.connected || management.employees.length > 0;
  return canVerify && deviceSetting(shop.deviceSettings, "PIN_PROTECT_POS") === "1";
}

/** Whether the register waits for an employee's PIN. */
export const isLocked = (): boolean => isLockable() && !getStore()!.getState().shop.employee;

/**
 * Call it before the back office is asked about a PIN. What it gives says whether the answer still counts: not once the
 * register was locked, since whoever comes next hasn't given that PIN.
 */
export function watchCashier(): () => boolean {
  // Another object after each unlock, also for the same employee.
  const fetchCashier = () => getStore()?.getState().shop.employee;
  const cashier = fetchCashier();
  return () => fetchCashier() === cashier;
}

/**
 * Milliseconds without a touch until it locks. Whatever is no number above 0 counts as unset: a lock that comes back at
 * once would keep everybody from the setting that undoes it.
 */
export function inactivityPeriod(): number {
  const { deviceSettings } = getStore()!.getState().shop;
  const seconds = Number.parseInt(deviceSetting(deviceSettings, "PIN_PROTECT_DURATION"), 10);
  return Math.min(seconds > 0 ? seconds : 300, LONGEST_TIMER) * 1000;
}

/** In seconds. A browser fires a longer one at once. */
const LONGEST_TIMER = 2_147_483;
