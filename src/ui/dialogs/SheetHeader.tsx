import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { useWholeWords } from "../text/useWholeWords";

interface Props {
  title: string;
  subtitle?: string;
  /** What can be done with it, at the right. */
  children?: ReactNode;
}

/** The top of a tall sheet. */
export function SheetHeader({ title, subtitle, children }: Props) {
  const { fontSize, onLayout } = useWholeWords(title, title.length > LONG_TITLE ? 22 : 32, { isBold: true });
  return (
    <View style={styles.header}>
      <View style={styles.texts} onLayout={onLayout}>
        <TaveText role="heading" numberOfLines={3} style={{ fontSize, lineHeight: Math.round(fontSize * 1.2) }}>
          {title}
        </TaveText>
        {subtitle ? (
          <TaveText numberOfLines={2} style={styles.subtitle}>
            {subtitle}
          </TaveText>
        ) : null}
      </View>
      <View style={styles.buttons}>{children}</View>
    </View>
  );
}

/** Letters from which a title is set smaller: the buttons may leave it less than a third of the sheet. */
const LONG_TITLE = 20;

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: SPACE.L,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.XL,
  },
  // Where the buttons leave less, the title stands above them.
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 160 },
  buttons: { flexDirection: "row", alignItems: "center", gap: SPACE.L, marginLeft: "auto" },
  subtitle: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
