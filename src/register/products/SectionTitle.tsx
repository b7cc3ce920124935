/*
 * Renders one string as a bold heading with equal room above and below, marked as a heading for
 * screen readers.
 */
import { StyleSheet } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";

export const SectionTitle = ({ children }: { children: string }) => (
  <MarlText dm role="heading" style={styles.title}>
    {children}
  </MarlText>
);

const styles = StyleSheet.create({
  title: { fontSize: 24, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK, marginVertical: SPACE.M },
});
