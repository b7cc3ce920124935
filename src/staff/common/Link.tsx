import { type StyleProp, StyleSheet, type ViewStyle } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  onPress: () => void;
  size?: number;
  /** For screen readers, where many links read the same. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  children: string;
}

/** A few words in the accent colour that can be tapped. */
export const Link = ({ onPress, size = 18, label, style, children }: Props) => (
  <Touchable room aria-label={label} onPress={onPress} style={style}>
    <TaveText numberOfLines={1} style={[styles.text, { fontSize: size }]}>
      {children}
    </TaveText>
  </Touchable>
);

const styles = StyleSheet.create({ text: { fontWeight: "600", color: COLORS.ACCENT } });
