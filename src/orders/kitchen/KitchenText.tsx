import { type StyleProp, StyleSheet, Text, type TextProps, type TextStyle } from "react-native";
import { appWindow } from "@/platform/window";
import { COLORS } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";

/** From this width on it isn't a tablet, but a screen on the wall, and farther away. */
const WALL = 1600;

/** The text of the kitchen's cards, which cooks read from two metres away. */
export const KitchenText = ({ style = styles.text, ...props }: TextProps) => <Text {...props} style={lookOf(style)} />;

/** By style and size of the screen. A card has dozens of texts, and their looks take longer than all the rest of them. */
const looks = { tablet: new WeakMap<object, TextStyle>(), wall: new WeakMap<object, TextStyle>() };

function lookOf(style: StyleProp<TextStyle>): TextStyle {
  const isOnWall = appWindow.size().window.width >= WALL;
  const known = looks[isOnWall ? "wall" : "tablet"];
  const key = Object(style);
  let look = known.get(key);
  if (!look) {
    const { fontSize = 22, ...more } = StyleSheet.flatten([styles.text, style]);
    const size = isOnWall ? fontSize * 1.3 : fontSize;
    look = StyleSheet.create({ text: textStyle(more, { fontSize: size, lineHeight: Math.round(size * 1.22) }) }).text;
    known.set(key, look);
  }
  return look;
}

const styles = StyleSheet.create({
  // A mouse that swipes a card would mark its texts.
  text: { fontSize: 22, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK, userSelect: "none" },
});
