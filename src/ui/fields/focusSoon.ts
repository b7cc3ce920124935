import { TextInput } from "react-native";
import { scannerField } from "@/platform/scannerField";

/**
 * Puts the cursor into a dialog's first field, unless somebody is typing in another one already: at once, so that no key
 * is lost, and again after `wait`, when the dialog stands.
 */
export function focusSoon(field: { current: { focus(): void } | null }, wait: number): void {
  const { State } = TextInput;
  // A browser knows only the older name, of which a tablet complains; there it needs its `this`.
  const findFocused = (State.currentlyFocusedInput ?? State.currentlyFocusedField).bind(State);
  const focus = () => {
    const focused = findFocused();
    if (!focused || focused === scannerField.current) field.current?.focus();
  };
  requestAnimationFrame(focus);
  setTimeout(focus, wait);
}
