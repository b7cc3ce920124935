import type { GestureResponderEvent } from "react-native";

/** Within so much time and room two taps are a double tap. */
const PAUSE_MS = 350;
const REACH = 24;

let last = { target: null as unknown, x: 0, y: 0, time: 0 };

/**
 * Who taps twice means what the first tap hit, not the option, the button or the backdrop that it has brought under the
 * finger. What has the same `purpose` is the same, on whatever screen: "Back" twice goes back twice.
 */
export function isStray(event?: GestureResponderEvent, purpose?: string): boolean {
  if (!event?.nativeEvent) return false; // nobody's finger
  const { currentTarget, nativeEvent } = event;
  const target = purpose ?? currentTarget;
  const { pageX: x, pageY: y, detail = 2 } = nativeEvent as typeof nativeEvent & { detail?: number };
  const time = Date.now();
  const isStray =
    detail > 1 && // browsers count the taps themselves
    target !== last.target &&
    time - last.time < PAUSE_MS &&
    Math.hypot(x - last.x, y - last.y) < REACH;
  if (!isStray) last = { target, x, y, time }; // who goes on tapping gets through
  return isStray;
}
