import { useState } from "react";
import { type StyleProp, StyleSheet, TextInput, type TextStyle, View, type ViewStyle } from "react-native";
import { selectOnFocus } from "@/platform/caret";
import { noteSignOfLife } from "@/store/signsOfLife";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS, WHITE } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";
import { RADIUS, SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { maskQuantity } from "@/values/masks";

interface Props {
  value: number;
  /** Gets the next number from the buttons, and up to four digits from the field. */
  onChange: (value: number | string) => void;
  /** The number can be typed, too. */
  editable?: boolean;
  /** Marks the field: this number won't do. */
  isWrong?: boolean;
  buttonSize?: number;
  iconSize?: number;
  buttonStyle?: StyleProp<ViewStyle>;
  iconColor?: string;
  textStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
  /** What is counted, for screen readers. */
  label?: string;
}

/** How many: a minus, the number and a plus. */
export function Counter({ value, onChange, editable, isWrong, label = "Quantity", ...props }: Props) {
  // While somebody types, the field shows what they typed, whatever that counts as: an empty field is no "0".
  const [typed, setTyped] = useState<string | null>(null);
  const change = (next: number | string) => {
    setTyped(typeof next === "string" ? next : null);
    onChange(next);
  };
  const { buttonSize = 44, iconSize = 22, buttonStyle, iconColor } = props;
  const button = (icon: string, meaning: string, next: number) => (
    <SquareButton
      icon={icon}
      label={`${meaning} ${label}`}
      buttonSize={buttonSize}
      iconSize={iconSize}
      iconColor={iconColor}
      style={buttonStyle}
      onPress={() => change(next)}
    />
  );
  return (
    <View style={[styles.row, props.style]}>
      {button("minus", "Less", value - 1)}
      {editable ? (
        <TextInput
          value={typed ?? String(value)}
          onChangeText={(text) => {
            noteSignOfLife();
            change(maskQuantity(text));
          }}
          onBlur={() => setTyped(null)}
          aria-label={label}
          keyboardType="number-pad"
          {...selectOnFocus()}
          style={[styles.field, isWrong && styles.wrong]}
        />
      ) : (
        // The room around small buttons reaches over it.
        <View pointerEvents="none">
          <MarlText dm style={[styles.count, props.textStyle]}>
            {value}
          </MarlText>
        </View>
      )}
      {button("plus", "More", Math.min(value + 1, 9999))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center" },
  count: { minWidth: 44, fontSize: 24, textAlign: "center", color: COLORS.TEXT_LIGHT_BLACK },
  field: {
    ...textStyle({ fontSize: 24, color: COLORS.TEXT_LIGHT_BLACK }),
    width: 72,
    height: 44,
    marginHorizontal: SPACE.S,
    textAlign: "center",
    borderRadius: RADIUS,
    backgroundColor: COLORS.NON_ACTIVE,
  },
  wrong: { color: WHITE, backgroundColor: COLORS.RED },
});
