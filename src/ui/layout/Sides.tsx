import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useIsNarrow } from "./windowShape";

/** A list and what was chosen from it: side by side, or the list above, where the window is too narrow for both. */
export const Sides = ({ children }: { children: ReactNode }) => (
  <View style={[styles.fill, !useIsNarrow() && styles.row]}>{children}</View>
);

const styles = StyleSheet.create({ fill: { flex: 1 }, row: { flexDirection: "row" } });
