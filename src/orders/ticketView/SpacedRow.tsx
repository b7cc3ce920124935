import { StyleSheet, View, type ViewProps } from "react-native";
import { SPACE } from "@/ui/sizes";

/** Its first child at the left edge, its last one at the right. */
export const SpacedRow = ({ style, ...props }: ViewProps) => <View {...props} style={[styles.row, style]} />;

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", gap: SPACE.L },
});
