import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import type { Timesheet } from "@/records/staff";
import { COLORS, textOn } from "@/ui/colors";
import { SideRow } from "@/ui/lists/SideRow";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { isOverlong } from "../clockRules";

interface Props {
  item: Timesheet;
  /** It stands for all of its employee's cards whose tips wait. */
  isPayout: boolean;
  isOnBreak: boolean;
  /** For how long ago it began; null leaves that out. */
  now: Time | null;
}

/** A row of the time clock's list. */
export const TimeCard = memo(({ item, isPayout, isOnBreak, now }: Props) => {
  if (isPayout) return <SideRow title={item.FULL_NAME} detail="Requires Tip Payout" />;
  const start = dayjs(item.DATE_START);
  const passed = now === null ? "" : ` (${start.from(now, true)})`;
  const tag = isOnBreak ? (
    <ColorTag color={COLORS.SOON_ORANGE} label="On Break" />
  ) : (
    <TaveText numberOfLines={1} style={styles.role}>
      {item.ROLE_NAME}
    </TaveText>
  );
  return (
    <SideRow
      title={item.FULL_NAME}
      tag={tag}
      detail={isOverlong(item) ? "Requires Timesheet Adjustment" : start.format("h:mm a MMM Do") + passed}
    />
  );
});

const ColorTag = ({ color, label }: { color: string; label: string }) => (
  <View style={[styles.tag, { backgroundColor: color }]}>
    <TaveText style={[styles.tagLabel, { color: textOn(color) }]}>{label}</TaveText>
  </View>
);

const styles = StyleSheet.create({
  role: { maxWidth: 110, fontSize: 14, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  tag: { width: 90, height: 24, alignItems: "center", justifyContent: "center", borderRadius: 12 },
  tagLabel: { fontSize: 12 },
});
