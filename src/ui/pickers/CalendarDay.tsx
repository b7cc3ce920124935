/*
 * Draws one day of a calendar: its number, a circle when it is selected, its part of a range's
 * band, and a "Today" label. All it shows is worked out at render from the shared `calendar`
 * bundle, and it keeps no state of its own. A tap hands the day's time to `calendar.selectDay`,
 * and the change comes back as a new bundle.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { dayjs } from "@/values/dates";
import { ACCENT_COLOR, BLACK, DISABLED, WHITE } from "../colors";
import { WrenText } from "../text/WrenText";
import type { CalendarBundle } from "./Calendar";
import { dayKey } from "./calendarDays";

/** The fill of a range, by the colour of its ends. */
const CALENDAR_BACKGROUND_DICT: Record<string, string> = { [ACCENT_COLOR]: "#EDEAFF" };

interface Props {
  calendar: CalendarBundle;
  day: number;
  isPale?: boolean;
}

export function CalendarDay({ calendar, day, isPale }: Props) {
  const date = dayjs(day);
  // The neighbours decide the band, not the day's own entry. The first day of a range has only
  // `after` and gets the right half, the last has only `before` and gets the left, and a day
  // between gets both. The day just past the end also has `before`, but with neither `after` nor a
  // selection it stays bare.
  const before = calendar.rangeDict[dayKey(date.subtract(1, "day").valueOf())];
  const after = calendar.rangeDict[dayKey(date.add(1, "day").valueOf())];
  const isSelected = selectedTimes(calendar).some((time) => date.isSame(time, "day"));
  const isToday = date.isSame(Date.now(), "day");
  // One colour serves both halves, and the day before wins where two ranges meet. A colour that
  // the dictionary lacks gives undefined, so that band has no fill.
  const band = { backgroundColor: CALENDAR_BACKGROUND_DICT[(before ?? after)?.color ?? ""] };

  return (
    <Pressable
      role="button"
      aria-label={date.format("MMMM D, YYYY")}
      aria-selected={isSelected}
      style={styles.cell}
      onPress={() => calendar.selectDay(day)}
    >
      {isToday && !isSelected && !before && !after ? (
        <WrenText size={9} height={10} color={ACCENT_COLOR} medium>
          Today
        </WrenText>
      ) : null}
      <View style={styles.day}>
        {before && (after || isSelected) ? <View style={[styles.left, band]} /> : null}
        {after && (before || isSelected) ? <View style={[styles.right, band]} /> : null}
        {isSelected ? <View style={styles.circle} /> : null}
        <WrenText size={16} height={20} medium color={isSelected ? WHITE : isPale ? DISABLED : BLACK}>
          {date.date()}
        </WrenText>
      </View>
    </Pressable>
  );
}

/**
 * Times may lie at any hour, since the caller compares them by day. The pivot is tested against
 * null, so a pivot of 0 still counts.
 */
const selectedTimes = ({ dates, rangePivot, ranges }: CalendarBundle) => [
  ...dates.map(({ date }) => date),
  ...ranges.flatMap(({ start, end }) => [start, end]),
  ...(rangePivot === null ? [] : [rangePivot]),
];

const SIZE = 36;
/**
 * Each half ends at the middle of the cell, where the circle, rendered after the bands, covers the
 * cut.
 */
const half = { position: "absolute", top: 0, bottom: 0 } as const;

const styles = StyleSheet.create({
  cell: { height: 50, alignItems: "center", justifyContent: "flex-end" },
  day: { height: SIZE, alignSelf: "stretch", alignItems: "center", justifyContent: "center" },
  left: { ...half, left: 0, right: "50%" },
  right: { ...half, left: "50%", right: 0 },
  circle: { position: "absolute", width: SIZE, height: SIZE, borderRadius: SIZE / 2, backgroundColor: ACCENT_COLOR },
});
