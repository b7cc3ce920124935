/*
 * Draws a panel with an optional title and description over its children, with a padding of its
 * own for an upright window.
 */
import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { useIsUpright } from "../layout/windowShape";
import { RADIUS, SPACE } from "../sizes";
import { MarlText } from "../text/MarlText";

interface Props {
  title?: string;
  /**
   * Without one, a gap 12 high keeps the children off the title; with one, its bottom margin of 24
   * does.
   */
  description?: string;
  /**
   * Comes last in the style list, so it overrides the panel's own values and the narrow padding.
   */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A panel of settings that belong together. */
export const SettingsSection = ({ title, description, style, children }: Props) => (
  <View style={[styles.panel, useIsUpright() && styles.narrow, style]}>
    {title ? (
      <MarlText dm style={styles.title}>
        {title}
      </MarlText>
    ) : null}
    {description ? <MarlText style={styles.description}>{description}</MarlText> : <View style={styles.gap} />}
    {children}
  </View>
);

const styles = StyleSheet.create({
  panel: { backgroundColor: COLORS.BACKGROUND, borderRadius: RADIUS, padding: 32, marginBottom: 32 },
  narrow: { padding: SPACE.L },
  title: { fontSize: 16, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
  description: { fontSize: 14, color: COLORS.TEXT_LIGHT_GRAY, marginTop: 4, marginBottom: 24 },
  gap: { height: 12 },
});
