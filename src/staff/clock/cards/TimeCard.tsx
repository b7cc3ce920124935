import { StyleSheet, View } from "react-native";
import { COLORS, WHITE } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { SideRow } from "../../common/SideList";
import { type CardRow, isOverlong } from "../clockRules";

interface Props extends CardRow {
  isOnBreak: boolean;
  /** Leaves out how long ago it began. */
  hideTimePreview: boolean;
}

/** A row of the time clock's list. */
export function TimeCard({ item, unblessedTimesheets, isOnBreak, hideTimePreview }: Props) {
  if (unblessedTimesheets) return <SideRow title={item.FULL_NAME}>Requires Tip Payout</SideRow>;
  const start = dayjs(item.DATE_START);
  const passed = hideTimePreview ? "" : ` (${start.fromNow(true)})`;
  const tag = isOnBreak ? (
    <ColorTag color={COLORS.SOON_ORANGE} label="On Break" />
  ) : (
    <TaveText numberOfLines={1} style={styles.role}>
      {item.ROLE_NAME}
    </TaveText>
  );
  return (
    <SideRow title={item.FULL_NAME} tag={tag}>
      {isOverlong(item) ? "Requires Timesheet Adjustment" : start.format("h:mm a MMM Do") + passed}
    </SideRow>
  );
}

const ColorTag = ({ color, label }: { color: string; label: string }) => (
  <View style={[styles.tag, { backgroundColor: color }]}>
    <TaveText style={styles.tagLabel}>{label}</TaveText>
  </View>
);

const styles = StyleSheet.create({
  role: { maxWidth: 110, fontSize: 14, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  tag: { width: 90, height: 24, alignItems: "center", justifyContent: "center", borderRadius: 12 },
  tagLabel: { fontSize: 12, color: WHITE },
});
