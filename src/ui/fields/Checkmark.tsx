import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from "react-native";
import { Square } from "../buttons/SquareButton";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { TaveText } from "../text/TaveText";

interface Props {
  label: string;
  value: boolean;
  onPress: () => void;
  buttonSize?: number;
  iconSize?: number;
  /** Of the box. */
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** A check box with its label. It shows the value it is given. */
export const Checkmark = ({
  label,
  value,
  onPress,
  buttonSize = 26,
  iconSize = 12,
  style,
  containerStyle,
  textStyle,
}: Props) => (
  <Touchable room role="checkbox" aria-checked={value} onPress={onPress} style={[styles.row, containerStyle]}>
    <Square
      icon="check"
      iconColor={WHITE}
      white={!value}
      buttonSize={buttonSize}
      iconSize={iconSize}
      style={[styles.box, { borderColor: value ? COLORS.ACCENT : COLORS.TEXT_DARK_GRAY }, style]}
    />
    <TaveText style={[styles.label, textStyle]}>{label}</TaveText>
  </Touchable>
);

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", marginTop: 24 },
  box: { borderRadius: 6, borderWidth: 1 },
  label: { fontSize: 18, fontWeight: "400", marginLeft: 12 },
});
