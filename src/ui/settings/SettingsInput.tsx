import { useEffect, useRef, useState } from "react";
import { StyleSheet } from "react-native";
import { COLORS, WHITE } from "../colors";
import { FormError, NOT_SAVED_YET } from "../fields/FormError";
import { MaskedInput, type MaskedInputProps } from "../fields/MaskedInput";
import { useKeyboard } from "../layout/useKeyboard";
import { RADIUS, SPACE, TOUCH } from "../sizes";
import { SettingsRow } from "./SettingsRow";

export interface SettingsInputProps extends Omit<MaskedInputProps, "onFocus" | "onBlur" | "style"> {
  label: string;
  description?: string;
  onEnter?: () => void;
  /** Typing has ended: by the submit key, a tap elsewhere, or the keyboard's going away. */
  onLeave?: () => void;
  /** It waits for the submit key. */
  isUnsaved?: boolean;
}

/** The look of a text field on a settings page. Whoever draws it keeps its text. */
export function SettingsInput({ label, description, onEnter, onLeave, isUnsaved, ...props }: SettingsInputProps) {
  const input = useRef<MaskedInput>(null);
  const [isFocused, setFocused] = useState(false);
  const hasKeyboard = useKeyboard().height > 0;
  // Android leaves the cursor in a field whose keyboard was put away.
  useEffect(() => {
    if (!hasKeyboard) input.current?.blur();
  }, [hasKeyboard]);
  return (
    <SettingsRow label={label} description={description}>
      <MaskedInput
        ref={input}
        aria-label={label}
        returnKeyType="done"
        autoComplete="off"
        autoCorrect={false}
        {...props}
        onFocus={() => {
          setFocused(true);
          onEnter?.();
        }}
        onBlur={() => {
          setFocused(false);
          onLeave?.();
        }}
        style={[styles.input, isFocused && styles.focused]}
      />
      <FormError error={isUnsaved ? NOT_SAVED_YET : null} />
    </SettingsRow>
  );
}

const styles = StyleSheet.create({
  input: {
    height: TOUCH,
    paddingHorizontal: SPACE.L,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
    fontSize: 18,
    color: COLORS.TEXT_LIGHT_BLACK,
    backgroundColor: WHITE,
  },
  focused: { borderColor: COLORS.ACCENT, boxShadow: `0 0 0 1px ${COLORS.ACCENT}` },
});
