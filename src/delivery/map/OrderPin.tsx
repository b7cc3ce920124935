import { StyleSheet, View } from "react-native";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

/** The orders at one address: a tag for each, the first one lowest, over a pin or a pile. */
export const OrderPin = ({ tags }: { tags: { text: string; color: string }[] }) => (
  <View style={styles.pin}>
    {tags.length === 1 ? (
      <Icon name="map-marker" size={28} color={tags[0]!.color} />
    ) : (
      <Icon name="layer-group" size={26} color={COLORS.ACCENT} />
    )}
    {tags.map(({ text, color }) => (
      <TaveText key={text} numberOfLines={1} style={[styles.tag, { borderLeftColor: color }]}>
        {text}
      </TaveText>
    ))}
  </View>
);

const styles = StyleSheet.create({
  pin: { flexDirection: "column-reverse", alignItems: "center", gap: 2 },
  tag: {
    maxWidth: 150,
    paddingHorizontal: SPACE.S,
    borderWidth: 1,
    borderLeftWidth: 6,
    borderColor: COLORS.BORDER,
    borderRadius: 6,
    fontSize: 13,
    lineHeight: 26,
    backgroundColor: WHITE,
  },
});
