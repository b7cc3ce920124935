// What the customers' screens share around their side lists.
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Section } from "@/store/listSlice";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { CardTop } from "./cardParts";

/**
 * Whether detail is given decides the layout: without it the title may fill two lines, with it
 * each gets one. Only undefined counts as absent, so an empty string still takes up the second
 * line and holds the title to one.
 */
interface RowProps {
  /**
   * Colors the title, the detail and the amount alike.
   */
  color: string;
  title: string;
  /** Under the title. */
  detail?: string;
  /** At the right. */
  amount?: string;
}

/** A record in a side list. */
export const ListRow = ({ color, title, detail, amount }: RowProps) => (
  <View style={styles.row}>
    <View style={styles.fill}>
      <TaveText numberOfLines={detail === undefined ? 2 : 1} style={[styles.title, { color }]}>
        {title}
      </TaveText>
      {detail !== undefined && (
        <TaveText numberOfLines={1} style={[styles.detail, { color }]}>
          {detail}
        </TaveText>
      )}
    </View>
    {amount !== undefined && <TaveText style={[styles.title, { color }]}>{amount}</TaveText>}
  </View>
);

/**
 * The count is the length of the section's own data, so a section "Active" with three records
 * reads "Active (3)".
 */
export const renderCountedHeader = ({ title, data }: Section<unknown>) => (
  <TaveText role="heading" style={styles.title}>{`${title} (${data.length})`}</TaveText>
);

/** A form that fills the detail pane while no record is chosen. */
export const FormPane = ({ onBack, children }: { onBack: () => void; children: ReactNode }) => (
  <KeyboardScrollView style={styles.pane} contentContainerStyle={styles.form}>
    <CardTop onBack={onBack} />
    {children}
  </KeyboardScrollView>
);

/**
 * fill takes the width that the amount leaves, which pushes the amount to the right edge. title
 * also serves the amount and the counted header, so a change to it shows in all three.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  fill: { flex: 1 },
  title: { fontSize: 18 },
  detail: { marginTop: 2, fontSize: 16, fontWeight: "400" },
  pane: { flex: 1, alignSelf: "stretch" },
  form: { paddingVertical: 40, paddingHorizontal: 64 },
});
