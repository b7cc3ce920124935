import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { BLACK, COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { bitwiseDarken, hexToRgb } from "@/values/colors";
import { onOneLine } from "@/values/text";
import { KitchenText } from "../kitchen/KitchenText";
import { LineDetails } from "../kitchen/LineDetails";

interface Props {
  item: LineItem;
  /** "2/5": the second of five. */
  position: string;
  /** The ticket went to the kitchen without it. */
  isNew: boolean;
  /** Of the station that has claimed it. */
  color: string | undefined;
  deviceSettings: DeviceSettings;
  onPress: (item: LineItem) => void;
  onClaim: (item: LineItem) => void;
}

/** One line to make. A tap completes it or takes that back; a long press claims it for this station. */
export const QuickTicketItem = memo(function QuickTicketItem(props: Props) {
  const { item, position, isNew, color, deviceSettings, onPress, onClaim } = props;
  const isDone = Boolean(item.DATE_COMPLETED);
  const ink = color ? bitwiseDarken(color, -100) : BLACK;
  return (
    <Touchable
      role="checkbox"
      aria-checked={isDone}
      onPress={() => onPress(item)}
      onLongPress={() => onClaim(item)}
      style={[styles.row, color ? { backgroundColor: `rgba(${hexToRgb(color)}, 0.4)` } : null]}
    >
      <View style={[styles.texts, isDone && styles.done]}>
        <KitchenText style={styles.name}>
          {`${item.QUANTITY}x ${onOneLine(item.NAME)}`}
          {isNew && <KitchenText style={styles.new}>{"   ***\u00A0New\u00A0***"}</KitchenText>}
        </KitchenText>
        <LineDetails small line={item} deviceSettings={deviceSettings} />
      </View>
      {deviceSetting(deviceSettings, "COMPACT_TICKETS") === "1" ? (
        <KitchenText style={styles.position}>{`(${position})`}</KitchenText>
      ) : (
        <View style={[styles.box, { borderColor: ink }, isDone && [styles.done, { backgroundColor: ink }]]}>
          {isDone && <Icon name="check" size={14} color={WHITE} />}
        </View>
      )}
    </Touchable>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingVertical: SPACE.S,
    paddingHorizontal: SPACE.M,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  texts: { flex: 1 },
  done: { opacity: 0.5 },
  name: { fontSize: 20 },
  new: { fontSize: 20, color: COLORS.ACCENT },
  position: { fontSize: 16, color: COLORS.KDS_DARK_GRAY },
  box: { width: 26, height: 26, alignItems: "center", justifyContent: "center", borderWidth: 2, borderRadius: 6 },
});
