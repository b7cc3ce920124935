import { TextInput } from "react-native";

/**
 * Puts the cursor into a dialog's first field, unless somebody is typing in another one already: at once, so that no key
 * is lost, and again after `wait`, when the dialog stands.
 */
export function focusSoon(field: { current: { focus(): void } | null }, wait: number): void {
  const focus = () => {
    const isTyping = TextInput.State.currentlyFocusedField(); // a browser doesn't know its newer name
    if (!isTyping) field.current?.focus();
  };
  requestAnimationFrame(focus);
  setTimeout(focus, wait);
}
