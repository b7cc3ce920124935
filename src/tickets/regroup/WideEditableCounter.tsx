import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { MaskedInput } from "@/ui/fields/MaskedInput";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";

interface Props {
  value: number;
  /** Gets the next number, or the text as it was typed. */
  onChange: (value: string) => void;
  icon: string;
  /** What is counted, for screen readers. */
  label: string;
}

/** A number with its icon, between a large minus and a large plus. */
export function WideEditableCounter({ value, onChange, icon, label }: Props) {
  const button = (name: string, next: number) => (
    <Icon
      name={name}
      size={22}
      color={COLORS.ACCENT}
      width={96}
      height={HEIGHT}
      onTouch={() => onChange(String(next))}
    />
  );
  return (
    <View style={styles.row}>
      {button("minus", Math.max(0, value - 1))}
      <Icon name={icon} solid size={22} color={COLORS.TEXT_LIGHT_BLACK} ml={SPACE.L} />
      <MaskedInput
        value={value}
        onChangeText={onChange}
        aria-label={label}
        keyboardType="number-pad"
        style={styles.number}
      />
      {button("plus", value + 1)}
    </View>
  );
}

const HEIGHT = 52;

const styles = StyleSheet.create({
  row: {
    alignSelf: "center",
    flexDirection: "row",
    alignItems: "center",
    borderRadius: RADIUS,
    backgroundColor: COLORS.NON_ACTIVE,
  },
  number: { width: 56, height: HEIGHT, fontSize: 24, fontWeight: "700", textAlign: "center" },
});
