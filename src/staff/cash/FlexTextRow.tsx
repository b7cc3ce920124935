import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TextLink } from "@/ui/buttons/TextLink";
import { COLORS } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  label: string;
  value: string;
  bold?: boolean;
  borderBottom?: boolean;
  /** Puts "Edit" before the value. */
  onButtonPress?: () => void;
  /** After the value. */
  children?: ReactNode;
}

/** A label at the left, its value at the right. */
export function FlexTextRow({ label, value, bold, borderBottom, onButtonPress, children }: Props) {
  const text = [styles.text, bold && styles.bold];
  return (
    <View style={[styles.row, borderBottom && styles.line]}>
      <TaveText style={[text, styles.label]}>{label}</TaveText>
      {onButtonPress && (
        <TextLink inRow aria-label={`Edit ${label}`} onPress={onButtonPress}>
          Edit
        </TextLink>
      )}
      <TaveText style={[text, styles.value]}>{value}</TaveText>
      {children}
    </View>
  );
}

/** Of the cards that are built from these rows. */
export const cardStyles = StyleSheet.create({
  card: { gap: SPACE.XL },
  title: { fontSize: 32 },
  heading: { marginBottom: SPACE.S },
  quiet: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  centered: { alignSelf: "center" },
});

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L, minHeight: TOUCH, paddingVertical: SPACE.S },
  line: { borderBottomWidth: 1, borderColor: COLORS.BORDER },
  text: { fontSize: 16, fontWeight: "400" },
  bold: { fontWeight: "700" },
  label: { flex: 1 },
  value: { minWidth: 72, maxWidth: "60%", textAlign: "right" },
});
