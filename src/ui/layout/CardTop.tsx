import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TextLink } from "../buttons/TextLink";
import { SPACE } from "../sizes";

/** "Back", and at the right what else can be done. */
export const CardTop = ({ onBack, children }: { onBack?: () => void; children?: ReactNode }) => (
  <View style={styles.top}>
    <View style={styles.fill}>{onBack && <TextLink onPress={onBack}>Back</TextLink>}</View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  top: { flexDirection: "row", alignItems: "center", gap: SPACE.XL, marginBottom: SPACE.L },
  fill: { flex: 1 },
});
