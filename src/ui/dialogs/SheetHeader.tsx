import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props {
  title: string;
  /** What can be done with it, at the right. */
  children?: ReactNode;
}

/** The top of a tall sheet. */
export const SheetHeader = ({ title, children }: Props) => (
  <View style={styles.header}>
    <TaveText role="heading" numberOfLines={2} style={styles.title}>
      {title}
    </TaveText>
    {children}
  </View>
);

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.XL,
  },
  title: { flex: 1, fontSize: 32, lineHeight: 38 },
});
