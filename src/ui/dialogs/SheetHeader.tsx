import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props {
  title: string;
  subtitle?: string;
  /** What can be done with it, at the right. */
  children?: ReactNode;
}

/** The top of a tall sheet. */
export const SheetHeader = ({ title, subtitle, children }: Props) => (
  <View style={styles.header}>
    <View style={styles.texts}>
      <TaveText role="heading" numberOfLines={3} style={[styles.title, title.length > LONG_TITLE && styles.long]}>
        {title}
      </TaveText>
      {subtitle ? (
        <TaveText numberOfLines={2} style={styles.subtitle}>
          {subtitle}
        </TaveText>
      ) : null}
    </View>
    {children}
  </View>
);

/** Letters from which a title is set smaller: the buttons may leave it less than a third of the sheet. */
const LONG_TITLE = 20;

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.XL,
  },
  texts: { flex: 1 },
  subtitle: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  title: { fontSize: 32, lineHeight: 38 },
  long: { fontSize: 22, lineHeight: 26 },
});
