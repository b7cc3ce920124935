import type { GestureResponderEvent } from "react-native";

/** Within so much time and room two taps are a double tap. */
const PAUSE_MS = 350;
const REACH = 24;

let last = { target: null as unknown, x: 0, y: 0, time: 0 };

/**
 * Who taps twice means what the first tap hit, not the option, the button or the backdrop that it has brought under the
 * finger.
 */
export function isStray(event?: GestureResponderEvent): boolean {
  if (!event?.nativeEvent) return false; // nobody's finger
  const { currentTarget, nativeEvent } = event;
  const { pageX: x, pageY: y, detail = 2 } = nativeEvent as typeof nativeEvent & { detail?: number };
  const time = Date.now();
  const isStray =
    detail > 1 && // browsers count the taps themselves
    currentTarget !== last.target &&
    time - last.time < PAUSE_MS &&
    Math.hypot(x - last.x, y - last.y) < REACH;
  last = { target: isStray ? last.target : currentTarget, x, y, time };
  return isStray;
}
