/*
 * Shows a notice with a spinner and nothing to press, for as long as its parent renders it: for a
 * total of zero at the card prompt, and while the ticket is made.
 */
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Subtitle, Title } from "../parts";

export const Processing = () => (
  <View style={styles.page}>
    <Title>We are processing your order...</Title>
    <Subtitle style={styles.wait}>Please wait for order confirmation</Subtitle>
    <Spinner color={COLORS.ACCENT} size={96} />
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center", justifyContent: "center", padding: SPACE.XL },
  wait: { marginTop: SPACE.S, marginBottom: 64 },
});
