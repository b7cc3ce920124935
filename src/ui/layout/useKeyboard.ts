/*
 * Keeps the end coordinates of the last `keyboardDidShow` in state, so that its component redraws
 * when the keyboard has come or gone. Before the first event, and after hiding, both numbers are
 * 0.
 */
import { useEffect, useState } from "react";
import { Keyboard } from "react-native";

const HIDDEN = { height: 0, screenY: 0 };

/** How high the on-screen keyboard is, and where it begins. */
export function useKeyboard() {
  const [keyboard, setKeyboard] = useState(HIDDEN);
  useEffect(() => {
    const subscriptions = [
      Keyboard.addListener("keyboardDidShow", ({ endCoordinates }) => setKeyboard(endCoordinates)),
      Keyboard.addListener("keyboardDidHide", () => setKeyboard(HIDDEN)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);
  return keyboard;
}
