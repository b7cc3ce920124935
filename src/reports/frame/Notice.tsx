/*
 * Sets a title and a text, both centred, in a view with the alert role, so that assistive
 * technology can treat it as a message. The caller passes only the two strings; the look is fixed
 * here.
 */
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** Says why there is no table, or nothing in it. */
export const Notice = ({ title, text }: { title: string; text: string }) => (
  <View role="alert" style={styles.notice}>
    <TaveText style={styles.title}>{title}</TaveText>
    <TaveText style={styles.text}>{text}</TaveText>
  </View>
);

const styles = StyleSheet.create({
  notice: { gap: SPACE.S, padding: SPACE.XL },
  title: { fontSize: 24, textAlign: "center" },
  text: { fontSize: 16, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
});
