/*
 * Lays out a control under its label and description. `SettingsRow` leaves the text to
 * `SettingsLabel`, which can also be used alone where the control stands beside the text instead
 * of below it.
 */
import type { ReactNode } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { MarlText } from "../text/MarlText";

interface Props {
  /**
   * Without it, or with an empty one, a row draws no description either, just the control.
   */
  label?: string;
  description?: string;
  children: ReactNode;
}

/** A control of a settings page below what it is called. */
export const SettingsRow = ({ label, description, children }: Props) => (
  <View style={styles.row}>
    {label ? <SettingsLabel label={label} description={description} /> : null}
    {children}
  </View>
);

/** What a setting is called, over what it does. */
export const SettingsLabel = ({ label, description, style }: Omit<Props, "children"> & { style?: ViewStyle }) => (
  <View style={style}>
    <MarlText dm style={styles.label}>
      {label}
    </MarlText>
    {description ? (
      <MarlText dm style={styles.description}>
        {description}
      </MarlText>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  row: { gap: SPACE.S, marginBottom: SPACE.XL },
  label: { fontSize: 18, color: COLORS.TEXT_LIGHT_BLACK },
  description: { fontSize: 14, color: COLORS.TEXT_LIGHT_GRAY },
});
