import type { TextInput, TextInputProps } from "react-native";

/** A tablet keeps the caret in its place by itself. */
export const keepCaret = (_input: unknown, _before: string, _after: string): void => {};

export const moveCaret = (input: unknown, place: number): void =>
  (input as TextInput | null)?.setSelection(place, place);

/** For a field whose text is chosen when it gets the keyboard, to be typed over. */
export const selectOnFocus = (onFocus?: TextInputProps["onFocus"]): TextInputProps => ({
  onFocus,
  selectTextOnFocus: true,
});
