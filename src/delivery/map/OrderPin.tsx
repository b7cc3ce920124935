import { StyleSheet, Text, type TextStyle, View, type ViewStyle } from "react-native";
import { COLORS, WHITE } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { PIN, type PinProps } from "./liftTags";

/** The orders at one address: a tag for each, the first one lowest, over a pin or a pile. There may be hundreds. */
export const OrderPin = ({ tags, lift }: PinProps) => (
  <View style={styles.pin}>
    {tags.length === 1 ? (
      <View style={[styles.point, inkOf(tags[0]!.color).point]} />
    ) : (
      <Icon name="layer-group" size={PIN.height} color={COLORS.ACCENT} />
    )}
    {lift > 0 && <View style={[styles.stem, { height: lift }]} />}
    {tags.map(({ text, color }) => (
      <Text key={text} numberOfLines={1} style={[styles.tag, inkOf(color).tag]}>
        {text}
      </Text>
    ))}
  </View>
);

const inks = new Map<string, { point: ViewStyle; tag: TextStyle }>();

/** Few colours serve many pins, and a browser draws a style that it knows much sooner. */
function inkOf(color: string) {
  if (!inks.has(color))
    inks.set(color, StyleSheet.create({ point: { borderTopColor: color }, tag: { borderLeftColor: color } }));
  return inks.get(color)!;
}

const styles = StyleSheet.create({
  pin: { flexDirection: "column-reverse", alignItems: "center", gap: 2 },
  point: {
    borderTopWidth: PIN.height,
    borderLeftWidth: 9,
    borderRightWidth: 9,
    borderLeftColor: "transparent",
    borderRightColor: "transparent",
  },
  stem: { width: 2, marginBottom: -2, backgroundColor: COLORS.TEXT_DARK_GRAY },
  tag: textStyle({
    maxWidth: PIN.width,
    paddingHorizontal: SPACE.S,
    borderWidth: 1,
    borderLeftWidth: 6,
    borderColor: COLORS.BORDER,
    borderRadius: 6,
    fontSize: 13,
    fontWeight: "700",
    lineHeight: 26,
    color: COLORS.TEXT_LIGHT_BLACK,
    backgroundColor: WHITE,
  }),
});
