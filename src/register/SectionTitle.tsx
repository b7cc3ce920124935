/*
 * Renders a section's heading in one fixed style, with the heading role set so that screen readers
 * announce it as such.
 */
import { StyleSheet } from "react-native";
import { COLORS } from "@/ui/colors";
import { MarlText } from "@/ui/MarlText";
import { SPACE } from "@/ui/sizes";

export const SectionTitle = ({ children }: { children: string }) => (
  <MarlText dm role="heading" style={styles.title}>
    {children}
  </MarlText>
);

const styles = StyleSheet.create({
  title: { fontSize: 24, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK, marginVertical: SPACE.M },
});
