import { StyleSheet, View } from "react-native";
import { objectDot } from "@/values/lists";
import { BLACK, COLORS } from "../colors";
import { SPACE } from "../sizes";
import { Icon } from "../text/Icon";
import type { FormState } from "./formState";
import { MaskedInput } from "./MaskedInput";

interface Props {
  options?: FormState;
  /** A path into the form's values, such as "STOCK.COUNT". */
  name?: string;
  /** Where no form holds it. */
  value?: number | string | null;
  /** Takes the place of writing to the form. */
  onChange?: (value: string) => void;
  /** Leaves only the box, and makes it wider. */
  hideButtons?: boolean;
  /** The keypad has a point. */
  decimal?: boolean;
  /** What is counted, for screen readers. */
  label?: string;
}

/** A number with a minus and a plus. */
export function EditableCounter({ options, name = "", value, onChange, hideButtons, decimal, label = "Count" }: Props) {
  const shown = String((options ? objectDot(options.values, name) : value) ?? "");
  const count = Number.parseInt(shown, 10) || 0;
  const change = (next: string) => (onChange ? onChange(next) : options?.setFieldValue(name, next));
  const button = (icon: string, next: number) =>
    hideButtons ? null : (
      <Icon name={icon} size={24} color={COLORS.ACCENT} solid onTouch={() => change(String(next))} />
    );
  return (
    <View style={styles.row}>
      {button("minus", Math.max(0, count - 1))}
      <MaskedInput
        value={shown}
        onChangeText={change}
        aria-label={label}
        keyboardType={decimal ? "decimal-pad" : "number-pad"}
        style={[styles.box, (hideButtons || shown.length > FITTING) && styles.wide]}
      />
      {button("plus", count + 1)}
    </View>
  );
}

/** Characters in the box between the buttons. */
const FITTING = 5;

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center" },
  box: {
    fontSize: 18,
    fontWeight: "500",
    color: BLACK,
    width: 65,
    textAlign: "center",
    paddingVertical: 12,
    marginHorizontal: SPACE.M,
    borderRadius: 5,
    borderWidth: 1,
    borderColor: COLORS.BORDER,
    backgroundColor: COLORS.NON_ACTIVE,
  },
  wide: { width: 120 },
});
