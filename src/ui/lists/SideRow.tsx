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
  /** For a title that may take two lines even so. */
  titleLines?: 2;
  /** At the right end of the title's line, and of the detail's. */
  tag?: ReactNode;
  end?: ReactNode;
  /** At the right of both. */
  amount?: string;
  /** Under the amount. */
  unit?: string;
}

/** A record in a side list. */
export const SideRow = ({
  title,
  color = COLORS.TEXT_LIGHT_BLACK,
  detail,
  titleLines,
  tag,
  end,
  amount,
  unit,
}: Props) => (
  <View style={styles.line}>
    <View style={styles.lines}>
      <View style={styles.line}>
        <TaveText
          numberOfLines={titleLines ?? (detail === undefined ? 2 : 1)}
          style={[styles.title, styles.fill, { color }]}
        >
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
    {amount !== undefined && (
      <View style={styles.figures}>
        <TaveText style={[styles.title, { color }]}>{amount}</TaveText>
        {unit ? (
          <TaveText numberOfLines={1} style={[styles.detail, styles.unit, { color }]}>
            {unit}
          </TaveText>
        ) : null}
      </View>
    )}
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
  figures: { maxWidth: "70%", alignItems: "flex-end", gap: 2 }, // a long amount is shown whole
  unit: { maxWidth: 140 },
  title: { fontSize: 18 },
  detail: { fontSize: 16, fontWeight: "400" },
});
