import { TextInput } from "react-native";

/** Puts the cursor into a dialog's first field once it stands, unless somebody is typing in another one already. */
export function focusSoon(field: { current: { focus(): void } | null }, wait: number): void {
  setTimeout(() => {
    const isTyping = TextInput.State.currentlyFocusedField(); // a browser doesn't know its newer name
    if (!isTyping) field.current?.focus();
  }, wait);
}
