import type { GestureResponderEvent } from "react-native";
import { isMeantForAlert } from "@/platform/press";

/** Within so much time and room two taps are a double tap. */
const PAUSE_MS = 350;
const REACH = 24;

/** What a browser's click tells beside what a tablet's touch does. */
type Click = Partial<Pick<UIEvent, "detail" | "timeStamp">>;

let last = { target: null as unknown, x: 0, y: 0, made: 0, answered: 0 };

/**
 * Who taps twice means what the first tap hit, not the option, the button or the backdrop that it has brought under the
 * finger. What has the same `purpose` is the same, on whatever screen: "Back" twice goes back twice.
 *
 * What counts is when a tap was made. A slow browser may come to it much later, and only then looks what lies there.
 */
export function isStray(event?: GestureResponderEvent, purpose?: string): boolean {
  if (!event?.nativeEvent) return false; // nobody's finger
  if (isMeantForAlert()) return true;
  const { currentTarget, nativeEvent } = event;
  const target = purpose ?? currentTarget;
  const { pageX: x, pageY: y, detail = 2, timeStamp, timestamp } = nativeEvent as typeof nativeEvent & Click;
  const made = timeStamp ?? timestamp ?? Date.now();
  const pause = detail > 1 ? PAUSE_MS : 0; // browsers count the taps themselves
  const isBlind = timeStamp !== undefined && detail > 0 && made - last.answered < pause;
  const isDouble = made - last.made < pause;
  const isStray = (isBlind || isDouble) && target !== last.target && Math.hypot(x - last.x, y - last.y) < REACH;
  if (isStray) return true; // and who goes on tapping gets through
  const tap = { target, x, y, made, answered: Number.POSITIVE_INFINITY };
  last = tap;
  setTimeout(() => {
    tap.answered = performance.now();
  });
  return false;
}
