// What the staff's lists are drawn from.
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

export const ListScreen = ({ children }: { children: ReactNode }) => (
  <BackgroundScreen containerStyle={styles.screen}>{children}</BackgroundScreen>
);

interface RowProps {
  title: string;
  color?: string;
  /** At the right end of the first line, and of the second. */
  tag?: ReactNode;
  end?: ReactNode;
  /** The second line. */
  children: ReactNode;
}

export const SideRow = ({ title, color = COLORS.TEXT_LIGHT_BLACK, tag, end, children }: RowProps) => (
  <View style={styles.lines}>
    <View style={styles.line}>
      <TaveText numberOfLines={1} style={[styles.title, { color }]}>
        {title}
      </TaveText>
      {tag}
    </View>
    <View style={styles.line}>
      <TaveText numberOfLines={1} style={[styles.detail, { color }]}>
        {children}
      </TaveText>
      {end}
    </View>
  </View>
);

const styles = StyleSheet.create({
  screen: { flexDirection: "row" },
  lines: { gap: SPACE.XS },
  line: { flexDirection: "row", alignItems: "center", gap: SPACE.S },
  title: { flex: 1, fontSize: 20 },
  detail: { flex: 1, fontSize: 16, fontWeight: "400" },
});
