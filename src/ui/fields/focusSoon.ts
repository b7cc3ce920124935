import { TextInput } from "react-native";

/**
 * Puts the cursor into a dialog's first field, unless somebody is typing in another one already: at once, so that no key
 * is lost, and again after `wait`, when the dialog stands.
 */
export function focusSoon(field: { current: { focus(): void } | null }, wait: number): void {
  // A browser knows only the older name, of which a tablet complains.
  const findFocused = TextInput.State.currentlyFocusedInput ?? TextInput.State.currentlyFocusedField;
  const focus = () => {
    if (!findFocused()) field.current?.focus();
  };
  requestAnimationFrame(focus);
  setTimeout(focus, wait);
}
