/*
 * Draws a label, an optional description and a switch, and keeps no state: a press only calls the
 * callbacks, and it is up to the parent to pass another `value`.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { Switch } from "../fields/Switch";
import { TaveText } from "../text/TaveText";

export interface ProductSettingProps {
  label: string;
  description?: string;
  /**
   * Taken by truthiness: null, 0 and "" are off, while any other text is on, even "0".
   */
  value: unknown;
  onPress: () => void;
  /** Called before `onPress`. */
  extraOnPress?: () => void;
  disabled?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

/** A setting with its switch. It shows the value it is given. */
export const ProductSetting = ({
  label,
  description,
  value,
  onPress,
  extraOnPress,
  disabled,
  containerStyle,
}: ProductSettingProps) => (
  <View style={[styles.row, containerStyle]}>
    <View style={styles.text}>
      <TaveText style={styles.label}>{label}</TaveText>
      {description ? <TaveText style={styles.description}>{description}</TaveText> : null}
    </View>
    <Switch
      label={label}
      value={Boolean(value)}
      disabled={disabled}
      onPress={() => {
        // Not awaited: `onPress` follows at once, but not if this throws.
        extraOnPress?.();
        onPress();
      }}
    />
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", marginBottom: 24 },
  text: { flex: 1, marginRight: 24 },
  label: { fontSize: 18, fontWeight: "400" },
  description: { fontSize: 14, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
});
