/*
 * Draws a short text that can be pressed, for use beside other content of checkout. The one string
 * serves both as the visible text and as the `purpose` given to `Touchable`.
 */
import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

export interface TopLinkProps {
  onPress: () => void;
  /**
   * Gives way to the gray of a disabled link.
   */
  color?: string;
  disabled?: boolean;
  children: string;
}

/** A link of checkout, as those of its top bar. */
export const TopLink = ({ onPress, color = COLORS.ACCENT, disabled, children }: TopLinkProps) => (
  <Touchable purpose={children} disabled={disabled} onPress={onPress} style={styles.link}>
    <TaveText style={[styles.text, { color: disabled ? COLORS.BUTTON_DISABLED : color }]}>{children}</TaveText>
  </Touchable>
);

/**
 * The negative margin takes back the padding: the text lines up with its surroundings while the
 * area to press reaches further on both sides.
 */
const styles = StyleSheet.create({
  link: { minHeight: TOUCH, justifyContent: "center", paddingHorizontal: SPACE.S, marginHorizontal: -SPACE.S },
  text: { fontSize: 20, fontWeight: "500", textAlign: "right" },
});
