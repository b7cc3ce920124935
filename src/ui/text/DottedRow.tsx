/*
 * Draws a label, a dashed line that fills the gap, and a value that shrinks before its longest
 * word would break. The first draw has the full size; the row's `onLayout` reports the width and
 * causes a second draw only if the size changes.
 */
import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import { COLORS } from "../colors";
import { TaveText } from "./TaveText";
import { useWholeWords } from "./useWholeWords";

interface Props {
  label: string;
  value: ReactNode;
  textStyle?: StyleProp<TextStyle>;
  labelStyle?: StyleProp<TextStyle>;
  bold?: boolean;
  marginTop?: boolean;
}

/** A label and its value, joined by a dashed line. */
export function DottedRow({ label, value, textStyle, labelStyle, bold, marginTop }: Props) {
  // The fallback matches the size in `styles.text`; a size in `labelStyle` is not considered.
  const { fontSize: size = 20 } = StyleSheet.flatten(textStyle) ?? {};
  // In a row 300 wide, "Total" at size 20 takes about 51, so a value of 25 zeros, 15 times its
  // font size long, gets 16. An object counts as an empty text and keeps the full size.
  const { fontSize, onLayout } = useWholeWords(typeof value === "object" ? "" : String(value), size, { label });
  return (
    <View style={[styles.row, marginTop && styles.apart]} onLayout={onLayout}>
      <TaveText style={[styles.text, bold && styles.bold, styles.label, textStyle, labelStyle]}>{label}</TaveText>
      <View style={styles.line} />
      <TaveText style={[styles.text, bold && styles.bold, styles.value, textStyle, { fontSize }]}>{value}</TaveText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "flex-end", marginTop: 4 },
  apart: { marginTop: 12 },
  text: { fontSize: 20, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  value: { flexShrink: 1, minWidth: 0, textAlign: "right" },
  label: { maxWidth: "75%" }, // a long one wraps, and leaves the value its room
  bold: { fontWeight: "700" },
  line: {
    flex: 1,
    height: 1,
    marginBottom: 4,
    marginHorizontal: 6,
    borderWidth: 1,
    borderStyle: "dashed",
    borderColor: COLORS.BORDER,
  },
});
