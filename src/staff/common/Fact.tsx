import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** A value under its label. */
export const Fact = ({ label, children }: { label: string; children: string }) => (
  <View>
    <TaveText style={factStyles.label}>{label}</TaveText>
    <TaveText style={factStyles.value}>{children}</TaveText>
  </View>
);

/** The one figure that a dialog is about. */
export const Figure = ({ label, children }: { label: string; children: string }) => (
  <View style={factStyles.figure}>
    <TaveText style={factStyles.value}>{label}</TaveText>
    <TaveText style={factStyles.number}>{children}</TaveText>
  </View>
);

export const factStyles = StyleSheet.create({
  label: { fontSize: 16, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY, marginBottom: 2 },
  value: { fontWeight: "500" },
  /** A sentence or two. */
  text: { fontSize: 18, fontWeight: "400" },
  figure: { alignItems: "center", paddingVertical: SPACE.S },
  number: { fontSize: 56 },
});
