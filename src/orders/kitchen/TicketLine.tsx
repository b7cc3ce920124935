import { StyleSheet, View } from "react-native";
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { compareSequence } from "@/values/sequence";
import { withoutControls } from "@/values/text";
import { KitchenText } from "./KitchenText";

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
  const isCompact = deviceSetting(deviceSettings, "COMPACT_TICKETS") === "1";
  const isDone = Boolean(line.DATE_COMPLETED);
  const choices = groupSelections(line).map((group) => (
    <Selections
      key={String(group[0]!.MODIFIER_ID)}
      group={group}
      hidesName={deviceSetting(deviceSettings, "IGNORE_MODIFIER_NAMES") === "1"}
    />
  ));
  return (
    <Touchable role="checkbox" aria-checked={isDone} onPress={onPress} style={[styles.row, isCompact && styles.low]}>
      <View style={[styles.texts, isPast && styles.past]}>
        <KitchenText style={styles.name}>
          {line.QUANTITY > 1 && `(x${line.QUANTITY}) `}
          {line.NAME}
          {isNew && <KitchenText style={styles.new}>{"   ***\u00A0New\u00A0***"}</KitchenText>}
        </KitchenText>
        {isCompact ? <View style={styles.flow}>{choices}</View> : choices}
        {line.NOTES ? <KitchenText style={styles.notes}>{`Notes: ${withoutControls(line.NOTES)}`}</KitchenText> : null}
      </View>
      {isCompact ? (
        <KitchenText style={styles.position}>{`(${position})`}</KitchenText>
      ) : (
        <View style={[styles.box, isDone && styles.ticked]}>
          {isDone && <Icon name="check" size={22} color="white" />}
        </View>
      )}
    </Touchable>
  );
}

const Selections = ({ group, hidesName }: { group: LineItemSelection[]; hidesName: boolean }) => (
  <KitchenText style={styles.detail}>
    {!hidesName && <KitchenText style={styles.group}>{`${group[0]!.MODIFIER_NAME}:  `}</KitchenText>}
    {group.map(({ OPTION_NAME, QUANTITY }) => OPTION_NAME + (QUANTITY > 1 ? ` (${QUANTITY})` : "")).join(", ")}
  </KitchenText>
);

/** What was chosen for the line, by modifier group. */
export function groupSelections({ SELECTIONS }: LineItem): LineItemSelection[][] {
  const groups = new Map<number | null, LineItemSelection[]>();
  for (const selection of SELECTIONS ?? []) {
    if (notToMake.includes(selection.MODIFIER_TYPE)) continue;
    groups.set(selection.MODIFIER_ID, [...(groups.get(selection.MODIFIER_ID) ?? []), selection]);
  }
  return [...groups.values()].sort(compareSequence);
}

/** Selections about money: the plain price, discounts, and the discounts of older tickets. */
const notToMake: (number | null)[] = [CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT, CUSTOMIZATION_TYPES.DISCOUNT, 69420];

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
  flow: { flexDirection: "row", flexWrap: "wrap", columnGap: SPACE.M },
  name: { fontSize: 28 },
  new: { fontSize: 28, color: COLORS.ACCENT },
  detail: { fontSize: 22, fontWeight: "500", color: COLORS.TAVE_GRAY },
  group: { color: COLORS.KDS_DARK_GRAY },
  notes: { color: COLORS.TAVE_GRAY },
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
