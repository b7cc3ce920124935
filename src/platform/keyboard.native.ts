import { Keyboard, type TextInput } from "react-native";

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
