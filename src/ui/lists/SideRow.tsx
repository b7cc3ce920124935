import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Section } from "@/store/listSlice";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props {
  title: string;
  color?: string;
  /** Under the title, which without it may take two lines. */
  detail?: ReactNode;
  /** At the right end of the title's line, and of the detail's. */
  tag?: ReactNode;
  end?: ReactNode;
  /** At the right of both. */
  amount?: string;
}

/** A record in a side list. */
export const SideRow = ({ title, color = COLORS.TEXT_LIGHT_BLACK, detail, tag, end, amount }: Props) => (
  <View style={styles.line}>
    <View style={styles.lines}>
      <View style={styles.line}>
        <TaveText numberOfLines={detail === undefined ? 2 : 1} style={[styles.title, styles.fill, { color }]}>
          {title}
        </TaveText>
        {tag}
      </View>
      {detail !== undefined && (
        <View style={styles.line}>
          <TaveText numberOfLines={1} style={[styles.detail, styles.fill, { color }]}>
            {detail}
          </TaveText>
          {end}
        </View>
      )}
    </View>
    {amount !== undefined && <TaveText style={[styles.title, { color }]}>{amount}</TaveText>}
  </View>
);

/** Above a section's rows: "On Shift (3)". */
export const renderCountedHeader = ({ title, data }: Section<unknown>) => (
  <TaveText role="heading" style={styles.title}>{`${title} (${data.length})`}</TaveText>
);

const styles = StyleSheet.create({
  lines: { flex: 1, gap: 2 },
  line: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  fill: { flex: 1 },
  title: { fontSize: 18 },
  detail: { fontSize: 16, fontWeight: "400" },
});
