import { useEffect, useRef } from "react";
import { Keyboard, Platform, StyleSheet, TextInput } from "react-native";
import type { ScannerKeysProps } from "./contracts";
import { scannerField } from "./scannerField";

/** How soon it listens again after a text field had the focus. */
const CHECK_MS = 500;

/**
 * Listens to the keys of a barcode scanner while no text field has the focus. A scanner is a keyboard to the tablet,
 * and what is typed reaches an app only through a field: this one can't be seen, and has the focus when no other has.
 */
export function ScannerKeys({ onKey }: ScannerKeysProps) {
  const known = useRef("");

  useEffect(() => {
    const findFocused = () => TextInput.State.currentlyFocusedInput();
    const timer = setInterval(() => findFocused() || scannerField.current?.focus(), CHECK_MS);
    // Android leaves the cursor in a field whose keyboard was put away: the next scan would be typed into the search.
    const hiding = Keyboard.addListener("keyboardDidHide", () => {
      if (Platform.OS === "android" && findFocused() !== scannerField.current) findFocused()?.blur();
    });
    return () => {
      clearInterval(timer);
      hiding.remove();
    };
  }, []);

  const change = (text: string) => {
    for (const character of text.slice(known.current.length)) onKey(character);
    known.current = text;
  };
  const end = () => {
    onKey("\n");
    scannerField.current?.clear();
    known.current = "";
  };
  return (
    <TextInput
      ref={scannerField}
      onChangeText={change}
      onSubmitEditing={end}
      submitBehavior="submit"
      showSoftInputOnFocus={false}
      disableKeyboardShortcuts // an iPad would show their bar over the register's lower edge
      autoCorrect={false}
      autoCapitalize="none"
      spellCheck={false}
      caretHidden
      aria-hidden
      style={styles.hidden}
    />
  );
}

const styles = StyleSheet.create({ hidden: { position: "absolute", width: 1, height: 1, opacity: 0 } });
