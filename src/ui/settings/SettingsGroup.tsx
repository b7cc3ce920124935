/*
 * Stacks a heading, a description and the sections given as children, without any state.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { TaveText } from "../text/TaveText";

/**
 * A text label gets the heading style here; any other node is drawn as it is and brings its own
 * style.
 */
interface Props {
  /** A text, or a row of controls. */
  label: ReactNode;
  description: string;
  children?: ReactNode;
}

/** A settings page: its heading over its sections. */
export const SettingsGroup = ({ label, description, children }: Props) => (
  <View style={styles.group}>
    {typeof label === "string" ? <TaveText style={styles.label}>{label}</TaveText> : label}
    <TaveText style={styles.description}>{description}</TaveText>
    {children}
  </View>
);

const styles = StyleSheet.create({
  group: { marginTop: 50 },
  label: { fontSize: 36 },
  description: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY, marginBottom: 42 },
});
