/*
 * Checks which calls a tap makes on a field, for each state of cursor and keyboard.
 */
import { Keyboard, type TextInput } from "react-native";
import { openKeyboard } from "./keyboard.native";

jest.mock("react-native", () => ({ Keyboard: { isVisible: jest.fn() } }));

test.each([
  ["has lost the keyboard", { hasCursor: true, hasKeyboard: false }, ["blur", "focus"]],
  ["has the keyboard", { hasCursor: true, hasKeyboard: true }, ["focus"]],
  ["isn't typed in", { hasCursor: false, hasKeyboard: false }, ["focus"]],
])("a tap on a field that %s", (_which, { hasCursor, hasKeyboard }, expected) => {
  jest.useFakeTimers();
  jest.mocked(Keyboard.isVisible).mockReturnValue(hasKeyboard);
  const calls: string[] = [];
  const field = { isFocused: () => hasCursor, blur: () => calls.push("blur"), focus: () => calls.push("focus") };
  openKeyboard(field as unknown as TextInput);
  // The `focus` after a `blur` waits for a timer, so without this the first case would see "blur"
  // alone.
  jest.runAllTimers();
  expect(calls).toEqual(expected);
});
