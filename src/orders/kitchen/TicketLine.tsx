/*
 * Shows one line of a ticket as a checkbox row: quantity and name, a mark if it is new, its
 * details, and a tick box or its position at the end. It keeps no state of its own: a tap only
 * calls onPress, and the row looks different once the parent passes other props.
 */
import { StyleSheet, View } from "react-native";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { onOneLine } from "@/values/text";
import { KitchenText } from "./KitchenText";
import { LineDetails } from "./LineDetails";

interface Props {
  line: LineItem;
  /** "2/5": the second of five. */
  position: string;
  /** Done, while others still have to be made. */
  isPast: boolean;
  /** The ticket went to the kitchen without it. */
  isNew: boolean;
  deviceSettings: DeviceSettings;
  onPress: () => void;
}

/** What the kitchen makes for one line. A tap completes it, another one takes that back. */
export function TicketLine({ line, position, isPast, isNew, deviceSettings, onPress }: Props) {
  // A compact row shows its position, such as "(2/5)", in place of the tick box. To the eye, a
  // finished line then differs only by its fading, which follows isPast and not isDone.
  const isCompact = deviceSetting(deviceSettings, "COMPACT_TICKETS") === "1";
  const isDone = Boolean(line.DATE_COMPLETED);
  // A quantity of 3 puts "(x3) " before the name, a single one nothing. The no-break spaces keep
  // the stars and "New" together when a long name wraps.
  return (
    <Touchable role="checkbox" aria-checked={isDone} onPress={onPress} style={[styles.row, isCompact && styles.low]}>
      <View style={[styles.texts, isPast && styles.past]}>
        <KitchenText style={styles.name}>
          {line.QUANTITY > 1 && `(x${line.QUANTITY}) `}
          {onOneLine(line.NAME)}
          {isNew && <KitchenText style={styles.new}>{"   ***\u00A0New\u00A0***"}</KitchenText>}
        </KitchenText>
        <LineDetails line={line} deviceSettings={deviceSettings} />
      </View>
      {isCompact ? (
        <KitchenText style={styles.position}>{`(${position})`}</KitchenText>
      ) : (
        <View style={[styles.box, isDone && styles.ticked]}>
          {isDone && <Icon name="check" size={22} color={WHITE} />}
        </View>
      )}
    </Touchable>
  );
}

/**
 * In the style array low stands after row, so its smaller height and padding win.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 72,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingVertical: SPACE.M,
    paddingHorizontal: SPACE.L,
    borderTopWidth: 1,
    borderColor: COLORS.BORDER,
  },
  low: { minHeight: 48, paddingVertical: SPACE.S },
  texts: { flex: 1 },
  past: { opacity: 0.45 },
  name: { fontSize: 28 },
  new: { fontSize: 28, color: COLORS.ACCENT },
  box: {
    width: 36,
    height: 36,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 3,
    borderRadius: 6,
    borderColor: COLORS.TEXT_GRAY,
  },
  ticked: { borderColor: COLORS.ACCENT, backgroundColor: COLORS.ACCENT },
  position: { fontSize: 20, color: COLORS.KDS_DARK_GRAY },
});
