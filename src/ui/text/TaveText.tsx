import { StyleSheet, type TextProps } from "react-native";
import { COLORS } from "../colors";
import { MarlText } from "./MarlText";

/** The text of screens and dialogs: large, bold and nearly black, unless the style says otherwise. */
export function TaveText({ style, ...props }: TextProps) {
  return <MarlText dm {...props} style={[styles.text, style]} />;
}

const styles = StyleSheet.create({
  text: { fontSize: 22, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
});
