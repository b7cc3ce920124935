import { createContext } from "react";
import type { GestureResponderEvent } from "react-native";
import { isMeantForAlert } from "@/platform/press";

/** Within so much time and room two taps are a double tap. Nobody reads and taps what has come in less of it. */
const PAUSE_MS = 350;
const REACH = 24;

/** What a browser's click tells beside what a tablet's touch does. */
type Click = Partial<Pick<UIEvent, "detail" | "timeStamp">>;

interface Target {
  /** What it does, where that is the same on the next screen: "Back" twice goes back twice. */
  purpose?: string;
  /** When it was drawn, and when its list last moved it by itself, by `performance.now()`. */
  shown?: number;
  moved?: number;
}

let last = { target: null as unknown, x: 0, y: 0, made: 0, answered: 0 };
export const LONG_AGO = Number.NEGATIVE_INFINITY;
let uncovered = LONG_AGO;

/** What lay below a dialog can be tapped from now on. */
export const noteUncovered = (): void => {
  uncovered = performance.now();
};

/** Tells when a list has last moved by itself what stands around a target: see `Standing`. */
export const Moved = createContext(() => LONG_AGO);

/**
 * Who taps twice means what the first tap hit, not the option, the button or the backdrop that has come under the finger
 * since, be it a second later. Nor does anybody mean a row that was still elsewhere a moment ago.
 *
 * What counts is when a tap was made. A slow browser may come to it much later, and only then looks what lies there.
 */
export function isStray(
  event?: GestureResponderEvent,
  { purpose, shown = LONG_AGO, moved = LONG_AGO }: Target = {},
): boolean {
  if (!event?.nativeEvent) return false; // nobody's finger
  if (isMeantForAlert()) return true;
  const { currentTarget, nativeEvent } = event;
  const target = purpose ?? currentTarget;
  const { pageX: x, pageY: y, detail = 2, timeStamp, timestamp } = nativeEvent as typeof nativeEvent & Click;
  const made = timeStamp ?? timestamp ?? Date.now();
  const pause = detail > 1 ? PAUSE_MS : 0; // browsers count the taps themselves
  const isDouble = made - last.made < pause;
  const isBlind = timeStamp !== undefined && made - last.answered < pause;
  const hasJustCome = (since: number) => (timeStamp ?? performance.now()) - since < PAUSE_MS;
  const isSecond = target !== last.target && Math.hypot(x - last.x, y - last.y) < REACH;
  const isStray = hasJustCome(moved) || (isSecond && (isDouble || isBlind || hasJustCome(Math.max(shown, uncovered))));
  if (isStray && detail > 0) return true; // and who goes on tapping gets through
  const tap = { target, x, y, made, answered: Number.POSITIVE_INFINITY };
  last = tap;
  setTimeout(() => {
    tap.answered = performance.now();
  });
  return false;
}
