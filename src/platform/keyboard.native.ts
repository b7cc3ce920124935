import { useEffect, useState } from "react";
import { Dimensions, Keyboard, type TextInput } from "react-native";

/** What the system gets to take the keyboard away before it brings it back. */
const PAUSE = 100;

/**
 * For a tap that is meant for this field. Android leaves the cursor in a field whose keyboard was put away, and then
 * `focus` does nothing.
 */
export function openKeyboard(field: TextInput | null): void {
  if (field?.isFocused() && !Keyboard.isVisible()) {
    field.blur();
    setTimeout(() => field.focus(), PAUSE);
  } else {
    field?.focus();
  }
}

/** What a tablet takes to show its keyboard. */
const SHOWN_MS = 1000;
/** Less is a bar of suggestions. */
const LEAST_HEIGHT = 120;

/** Whether none shows, as long as a barcode scanner is connected: that is a keyboard to the tablet. */
export function useMissingKeyboard(): boolean {
  const [isMissing, setMissing] = useState(false);
  useEffect(() => {
    const timer = setInterval(() => setMissing(!isShown()), SHOWN_MS);
    return () => clearInterval(timer);
  }, []);
  return isMissing;
}

function isShown(): boolean {
  const keyboard = Keyboard.metrics();
  if (!keyboard) return false;
  const visible = Dimensions.get("window").height - keyboard.screenY; // an iPad moves it out at the lower edge
  return Math.min(keyboard.height, visible) >= LEAST_HEIGHT;
}
