import type { TextInput, TextInputProps } from "react-native";

/** A tablet keeps the caret in its place by itself. */
export const keepCaret = (_input: unknown, _before: string, _after: string): void => {};

export const moveCaret = (input: unknown, place: number): void =>
  (input as TextInput | null)?.setSelection(place, place);

export const chooseText = (input: unknown, length: number): void =>
  (input as TextInput | null)?.setSelection(0, length);

/**
 * For a field whose text is chosen when it is tapped, to be typed over; `choose` does that. The tablet itself chooses it with
 * the focus alone, and tells where a tap has put the caret after the tap.
 */
export const chooseOnTap = (choose: () => void, onFocus?: TextInputProps["onFocus"]): TextInputProps => ({
  onFocus,
  selectTextOnFocus: true,
  onPress: () => void setTimeout(choose, 50),
});
