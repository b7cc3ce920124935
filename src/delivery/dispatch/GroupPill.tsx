import { StyleSheet, View } from "react-native";
import type { DeliveryGroup } from "@/records/delivery";
import { COLORS, textOn } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

export const GroupPill = ({ group }: { group: DeliveryGroup | undefined }) => (
  <View style={[styles.pill, { backgroundColor: colorOf(group) }]}>
    <TaveText numberOfLines={1} style={[styles.name, { color: textOn(colorOf(group)) }]}>
      {group ? group.NAME || "\u00a0" : "No Group"}
    </TaveText>
  </View>
);

export const colorOf = (group: DeliveryGroup | undefined) => (group ? `#${group.COLOR}` : COLORS.TEXT_DARK_GRAY);

const styles = StyleSheet.create({
  pill: { maxWidth: "100%", paddingHorizontal: SPACE.S, paddingVertical: 2, borderRadius: RADIUS },
  name: { fontSize: 13 },
});
