import { type Ref, useImperativeHandle, useRef, useState } from "react";
import { Pressable, StyleSheet, TextInput } from "react-native";
import { openKeyboard } from "@/platform/keyboard";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { TokenCharacter } from "./TokenCharacter";

interface Props {
  ref?: Ref<{ focus(): void; blur(): void; press(): void }>;
  /** What is asked for, read out to who can't see it. */
  label: string;
  length: number;
  value: string;
  onChange(value: string): void;
  onSubmit?(): void;
  onBlur?(): void;
  /** Typed where customers can look on. */
  secret?: boolean;
  /** Shows a spinner in place of the boxes; the keyboard stays. */
  isLoading?: boolean;
}

/** A code typed digit by digit: boxes to look at, over a hidden field that has the keyboard. */
export function CodeField({ ref, label, length, value, onChange, onSubmit, onBlur, secret = false, isLoading }: Props) {
  const field = useRef<TextInput>(null);
  const [focus, setFocus] = useState(false);
  const press = () => openKeyboard(field.current);
  useImperativeHandle(ref, () => ({
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    press,
  }));
  const shown = secret ? "•".repeat(value.length) : value;
  return (
    <Pressable onPress={press} style={styles.row} accessible={false} tabIndex={-1}>
      {isLoading ? (
        <Spinner size={32} color={COLORS.ACCENT} />
      ) : (
        [...Array(length).keys()].map((index) => (
          <TokenCharacter
            key={index}
            message={shown}
            index={index}
            focus={focus}
            over={!secret && index === length - 1}
          />
        ))
      )}
      <TextInput
        ref={field}
        style={styles.hidden}
        accessibilityLabel={label}
        autoFocus
        value={value}
        onChangeText={(text) => onChange(text.replace(/\D/g, "").slice(0, length))}
        onSubmitEditing={onSubmit}
        onFocus={() => setFocus(true)}
        onBlur={() => {
          setFocus(false);
          onBlur?.();
        }}
        blurOnSubmit={false}
        keyboardType="number-pad"
        inputMode="numeric"
        maxLength={length}
        caretHidden
        autoComplete={secret ? "off" : "one-time-code"}
        textContentType={secret ? "none" : "oneTimeCode"}
        returnKeyType="done"
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 62, flexDirection: "row", alignItems: "center", gap: 16 },
  // Over the boxes, so that the system's menus open there; but taps go to the row, or they would move the cursor.
  hidden: { position: "absolute", inset: 0, opacity: 0, pointerEvents: "none" },
});
