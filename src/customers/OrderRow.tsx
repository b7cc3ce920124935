/*
 * Draws one row of an order list: number and name on top, time and an optional place below, the
 * total at the right. Whatever else a caller passes for `Touchable` travels on in `touch`, but the
 * row's own `style` comes after the spread and wins over one passed in.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents, Time } from "@/records/common";
import { Touchable, type TouchableProps } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";

interface Props extends TouchableProps {
  number: number;
  name: string;
  /**
   * Shown without its year, so orders from the same day of two different years look alike.
   */
  sent: Time;
  total: Cents;
  /** Where it was taken. */
  place?: string;
  /** Before it. */
  mark?: ReactNode;
}

/** A past order in a list to choose from. */
export const OrderRow = ({ number, name, sent, total, place, mark, ...touch }: Props) => (
  <Touchable {...touch} style={styles.row}>
    {mark}
    <View style={styles.about}>
      <TaveText numberOfLines={1} style={styles.text}>{`#${number} ${name}`}</TaveText>
      <TaveText style={styles.detail}>{dayjs(sent).format("h:mma - MMM Do")}</TaveText>
      {place ? <TaveText style={styles.detail}>{place}</TaveText> : null}
    </View>
    <TaveText style={styles.text}>{toDollars(total, true)}</TaveText>
  </Touchable>
);

/**
 * `about` takes the free width, which keeps the total at the right edge.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingVertical: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  about: { flex: 1 },
  text: { fontSize: 18 },
  detail: { fontSize: 14, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
