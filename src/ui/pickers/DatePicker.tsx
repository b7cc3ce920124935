/*
 * Shows a time as text in a field and opens a dialog to change it. The value comes from the form
 * when `options` is given, otherwise from `value`. A confirmed choice goes out through `onChange`
 * and, with a `name`, into the form too. The field keeps no copy, so its text changes only when
 * the new value comes back through the props.
 */
import { useRef } from "react";
import { type StyleProp, StyleSheet, type ViewStyle } from "react-native";
import { dayjs } from "@/values/dates";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { entryOf, type FormState } from "../fields/formState";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import { DatePickerModal, type DatePickerMode } from "./DatePickerModal";

export interface DatePickerProps {
  /** Asks for a time of day, or for both; without it for a day. */
  time?: DatePickerMode;
  options?: FormState;
  name?: string;
  /** Milliseconds, where no form holds them. 0 counts as none. */
  value?: number | null;
  onChange?: (time: number) => void;
  placeholder?: string;
  title?: string;
  /** How the field shows its value. */
  format?: string;
  /**
   * Counts only with `time` set, when the dialog rounds the minutes it opens on and stays within
   * the hour. With 15, a value of 10:53 opens at 10:45, since 60 is beyond the last step.
   */
  minuteInterval?: number;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  "aria-label"?: string;
}

/** A field for a date or a time, which a tap opens to choose another. */
export function DatePicker({
  time,
  options,
  name,
  value,
  onChange,
  placeholder = "Select Data",
  title = "Select Data",
  format = "ddd MMM Do hh:mma",
  minuteInterval,
  disabled,
  style,
  "aria-label": label,
}: DatePickerProps) {
  const dialog = useRef<DatePickerModal>(null);
  // A form takes precedence even when its entry is empty: `value` is not a fallback for it.
  const shown = (options ? entryOf(options.values, name) : value) as number | null | undefined;
  const text = shown ? dayjs(shown).format(format) : placeholder;
  const choose = async () => {
    // Turns 0 and undefined into null, on which the dialog starts at the present time.
    const chosen = await dialog.current?.open(shown || null);
    // Left without "Confirm", the dialog answers null and neither the caller nor the form hears of
    // it. The test is for null alone, so a chosen time of 0 is still passed on.
    if (chosen == null) return;
    onChange?.(chosen);
    if (name) options?.setFieldValue(name, chosen);
  };
  return (
    <>
      <Touchable
        disabled={disabled}
        onPress={choose}
        aria-label={label && `${label}: ${text}`}
        style={[styles.field, disabled && styles.disabled, style]}
      >
        <TaveText numberOfLines={1} style={styles.text}>
          {text}
        </TaveText>
        <Icon name="chevron-down" size={14} color={COLORS.TEXT_LIGHT_BLACK} />
      </Touchable>
      <DatePickerModal ref={dialog} title={title} mode={time} minuteInterval={minuteInterval} />
    </>
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingVertical: 16,
    paddingHorizontal: 20,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: COLORS.BORDER,
    backgroundColor: COLORS.NON_ACTIVE,
  },
  disabled: { backgroundColor: COLORS.BUTTON_DISABLED },
  text: { fontSize: 18, fontWeight: "500" },
});
