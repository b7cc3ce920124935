import { onBackButton } from "@/platform/backButton";
import { noteUncovered } from "../buttons/strayTaps";
import type { Sheet } from "./Sheet";

// The sheets that are open, the last opened on top. Whoever draws them listens.
let open: readonly Sheet[] = [];
const listeners = new Set<() => void>();
let stopBackButton = () => {};

export const openSheets = () => open;

/** Whether a layer draws the sheets above the whole app. Without one, as in a test of one dialog, each draws itself. */
export const hasLayer = () => listeners.size > 0;

export function onOpenSheets(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** On top of all but messages, which wait to be read, and a lock: what opens while that is there waits below it. */
export function putOnTop(sheet: Sheet): void {
  const next = [...open.filter((other) => other !== sheet), sheet];
  setOpen(next.sort((one, other) => rankOf(one) - rankOf(other)));
}

const isLock = (sheet: Sheet) => sheet.props.staysOnTop;
const rankOf = (sheet: Sheet) => (isLock(sheet) ? 2 : sheet.props.isMessage ? 1 : 0);

export const isLockOpen = () => open.some(isLock);

export const takeAway = (sheet: Sheet) => {
  if (open.includes(sheet)) setOpen(open.filter((other) => other !== sheet));
};

/** A sheet that slides out no longer covers what lies below it. */
export const letThrough = () => setOpen([...open]);

/**
 * As the back button would, one after the other: questions count as unanswered, and a lock stays. So do messages, unless
 * nobody is to read them any more.
 */
export function leaveSheets({ leavesMessages = false } = {}): void {
  for (const sheet of open) if (leavesMessages || !sheet.props.isMessage) sheet.goBack();
}

/** The one that takes taps and the back button. */
export const topSheet = () => open.findLast((sheet) => !sheet.isClosing);

function setOpen(next: readonly Sheet[]) {
  if (next.length && !open.length) stopBackButton = onBackButton(goBack);
  if (open.length && !next.length) stopBackButton();
  open = next;
  noteUncovered();
  for (const listener of listeners) listener();
}

function goBack(): boolean {
  const sheet = topSheet();
  sheet?.goBack();
  return Boolean(sheet);
}
