/*
 * Lets someone tick the open lines of a bill and hands the ticked ones to `onSplit` as the next
 * payment. Only the ticked IDs are state; the open lines, the chosen ones and their amounts are
 * worked out from `bill` in each draw, so they can't drift from it. A tap goes from `Line` through
 * `toggle` into that state, and the next draw brings new shares and a new amount on the button.
 */
import { memo, useCallback, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { type Bill, getOpenLines, getSlices } from "@/pricing/split";
import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { toggled } from "@/values/lists";
import { toDollars } from "@/values/money";
import { ListNote } from "./listParts";

interface Props {
  bill: Bill;
  onSplit: (lines: LineItem[]) => void;
}

/** The lines that are still to be paid, to tick those of the next payment. */
export function SplitByItem({ bill, onSplit }: Props) {
  // IDs and not lines, so that a tick still finds its line when `bill` is replaced by a newer one.
  const [ticked, setTicked] = useState<number[]>([]);
  // Works on the latest `ids` and not on `ticked`, so it needs no dependencies and stays the same
  // function. Without that, `memo` on `Line` would save nothing.
  const toggle = useCallback((id: number) => setTicked((ids) => toggled(ids, id)), []);
  const lines = getOpenLines(bill);
  // Filtering the open lines, not the ticks, keeps the bill's order and drops the tick of a line
  // that is no longer open.
  const selectedItems = lines.filter(({ ID }) => ticked.includes(ID));
  // The ticked lines' parts of the service fee and gratuity are shown only above zero, and an
  // `amount` of zero or less grays the button.
  const { serviceFeeSlice, autoGratuitySlice, amount } = getSlices(bill, selectedItems);
  return (
    <>
      <ScrollView style={styles.list}>
        {lines.length === 0 && <ListNote>Every item has been chosen. This much is still to pay.</ListNote>}
        {lines.map(({ ID, NAME, TOTAL }) => (
          <Line key={ID} id={ID} name={NAME} total={TOTAL} isTicked={ticked.includes(ID)} onPress={toggle} />
        ))}
      </ScrollView>
      <View style={styles.shares}>
        {autoGratuitySlice > 0 && <Share>{`Gratuity ${toDollars(autoGratuitySlice, true)}`}</Share>}
        {serviceFeeSlice > 0 && <Share>{`Service Fee ${toDollars(serviceFeeSlice, true)}`}</Share>}
      </View>
      <TaveroButton
        grayed={amount <= 0}
        onPress={() => onSplit(selectedItems)}
      >{`Split ${toDollars(amount, true)}`}</TaveroButton>
    </>
  );
}

interface LineProps {
  id: number;
  name: string;
  total: Cents;
  isTicked: boolean;
  /**
   * Gets the line's ID, so that one function serves all lines and none needs a closure of its own
   * from the parent.
   */
  onPress: (id: number) => void;
}

/**
 * With plain values and a steady `onPress` as props, a tap draws only the line whose `isTicked`
 * changed, as long as names and totals stay.
 */
const Line = memo(({ id, name, total, isTicked, onPress }: LineProps) => (
  <Touchable
    role="checkbox"
    aria-checked={isTicked}
    onPress={() => onPress(id)}
    style={[styles.line, isTicked && styles.ticked]}
  >
    <Icon name={isTicked ? "check-square" : "square"} solid={isTicked} size={24} color={COLORS.ACCENT} />
    <TaveText numberOfLines={1} style={[styles.name, !isTicked && styles.light]}>
      {name}
    </TaveText>
    <TaveText style={[styles.total, !isTicked && styles.light]}>{toDollars(total, true)}</TaveText>
  </Touchable>
));

const Share = ({ children }: { children: string }) => <TaveText style={styles.share}>{children}</TaveText>;

const styles = StyleSheet.create({
  // Wider than what is around it: its texts begin where that does, and the ground of a ticked line reaches further.
  list: { flexGrow: 0, maxHeight: 250, marginHorizontal: -SPACE.XL },
  line: { height: 56, flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingHorizontal: SPACE.XL },
  ticked: { backgroundColor: `${COLORS.ACCENT}33` },
  name: { flex: 1, fontSize: 24, fontWeight: "500" },
  total: { fontSize: 24, fontWeight: "500" },
  light: { fontWeight: "400" },
  shares: {
    height: 52,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "flex-end",
    gap: SPACE.XL,
  },
  share: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
