import { memo } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS, SHADOWS, WHITE } from "../colors";
import { RADIUS, SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { Touchable } from "./Touchable";

interface Props {
  text: string;
  onPress: () => void;
  /** A red one, before the text. */
  dot?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A dark button that lies over a list, and leads to what waits elsewhere. */
export const FloatingButton = memo(({ text, onPress, dot, style }: Props) => (
  <Touchable onPress={onPress} style={[styles.button, style]}>
    {dot && <View style={styles.dot} />}
    <TaveText numberOfLines={1} style={styles.text}>
      {text}
    </TaveText>
  </Touchable>
));

const styles = StyleSheet.create({
  button: {
    height: 60,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.M,
    paddingHorizontal: SPACE.XL,
    borderRadius: RADIUS,
    backgroundColor: COLORS.NEW_BACKGROUND,
    boxShadow: SHADOWS.FLOATING_BUTTON,
  },
  dot: { width: 12, height: 12, borderRadius: 6, backgroundColor: COLORS.SCHEDULE_RED },
  text: { fontSize: 20, color: WHITE },
});
