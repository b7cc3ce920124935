import { StyleSheet, View } from "react-native";
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { compareSequence } from "@/values/sequence";
import { withoutControls } from "@/values/text";
import { KitchenText } from "./KitchenText";

interface Props {
  line: LineItem;
  deviceSettings: DeviceSettings;
  /** On the narrow cards of the quick screen. */
  small?: boolean;
}

/** How a line is to be made: what was chosen for it, and its notes. */
export function LineDetails({ line, deviceSettings, small }: Props) {
  const look = small ? smallLook : largeLook;
  const hidesNames = deviceSetting(deviceSettings, "IGNORE_MODIFIER_NAMES") === "1";
  const choices = groupSelections(line).map((group) => (
    <KitchenText key={String(group[0]!.MODIFIER_ID)} style={look.detail}>
      {!hidesNames && group[0]!.MODIFIER_NAME ? (
        <KitchenText style={look.group}>{`${group[0]!.MODIFIER_NAME}:  `}</KitchenText>
      ) : null}
      {group.map(({ OPTION_NAME, QUANTITY }) => OPTION_NAME + (QUANTITY > 1 ? ` (${QUANTITY})` : "")).join(", ")}
    </KitchenText>
  ));
  return (
    <>
      {deviceSetting(deviceSettings, "COMPACT_TICKETS") === "1" ? <View style={styles.flow}>{choices}</View> : choices}
      {line.NOTES ? <KitchenText style={look.notes}>{`Notes: ${withoutControls(line.NOTES)}`}</KitchenText> : null}
    </>
  );
}

/** What was chosen for the line, by modifier group. */
function groupSelections({ SELECTIONS }: LineItem): LineItemSelection[][] {
  const groups = new Map<number | null, LineItemSelection[]>();
  for (const selection of SELECTIONS ?? []) {
    if (notToMake.includes(selection.MODIFIER_TYPE)) continue;
    groups.set(selection.MODIFIER_ID, [...(groups.get(selection.MODIFIER_ID) ?? []), selection]);
  }
  return [...groups.values()].sort(compareSequence);
}

/** Selections about money: the plain price, discounts, and the discounts of older tickets. */
const notToMake: (number | null)[] = [CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT, CUSTOMIZATION_TYPES.DISCOUNT, 69420];

const styles = StyleSheet.create({ flow: { flexDirection: "row", flexWrap: "wrap", columnGap: SPACE.M } });

const makeLook = (fontSize: number) =>
  StyleSheet.create({
    detail: { fontSize, fontWeight: "500", color: COLORS.TAVE_GRAY },
    group: { fontSize, color: COLORS.KDS_DARK_GRAY },
    notes: { fontSize, color: COLORS.TAVE_GRAY },
  });

const largeLook = makeLook(22);
const smallLook = makeLook(16);
