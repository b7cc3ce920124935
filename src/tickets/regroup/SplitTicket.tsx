import { memo, type ReactNode } from "react";
import { ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from "react-native";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";
import { Shifting } from "@/ui/lists/Shifting";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { compareSequence } from "@/values/sequence";

interface Props {
  title: string;
  ticket: TicketRecord;
  /** The ids of the lines to highlight. */
  split?: number[];
  /** The same function at every redraw, please: a tap then draws two rows anew, not hundreds. */
  updateItem?: (line: LineItem) => void;
  style?: StyleProp<ViewStyle>;
  /** Below the lines. */
  children?: ReactNode;
}

/** A card with all lines of a ticket. */
export const SplitTicket = ({ title, ticket, split, updateItem, style, children }: Props) => (
  <View role="group" aria-label={title} style={[styles.card, style]}>
    <TaveText numberOfLines={1} style={styles.title}>
      {title}
    </TaveText>
    <ScrollView nestedScrollEnabled>
      <Shifting>
        {ticket.ITEMS.map((item) => (
          <SplitTicketItem key={item.ID} item={item} isHighlighted={split?.includes(item.ID)} onPress={updateItem} />
        ))}
      </Shifting>
    </ScrollView>
    {children}
  </View>
);

interface ItemProps {
  item: LineItem;
  isHighlighted?: boolean;
  onPress?: (line: LineItem) => void;
}

const SplitTicketItem = memo(({ item, isHighlighted = false, onPress }: ItemProps) => {
  const { QUANTITY, NAME, AMOUNT, NOTES, TYPE, DATE_PAYED } = item;
  const paid = DATE_PAYED ? styles.paid : null;
  const row = (key: number, text: string, amount: number, style = styles.detail) => (
    <View key={key} style={styles.row}>
      <Text numberOfLines={2} style={[style, styles.fill, paid]}>
        {text}
      </Text>
      <Text style={[style, paid]}>{`$${toDollars(amount)}`}</Text>
    </View>
  );
  const content = (
    <>
      {row(-1, QUANTITY > 1 ? `${QUANTITY} x ${NAME}` : NAME, AMOUNT, styles.name)}
      {TYPE !== "GIFT_CARD" && detailsOf(item).map(([text, amount], at) => row(at, text, amount))}
      {NOTES && TYPE !== "E_GIFT_CARD" ? <Text style={[styles.detail, paid]}>{NOTES}</Text> : null}
    </>
  );
  const style = [styles.item, isHighlighted && styles.highlighted];
  if (!onPress) return <View style={style}>{content}</View>;
  return (
    <Touchable
      role="checkbox"
      aria-label={NAME}
      aria-checked={isHighlighted}
      disabled={Boolean(DATE_PAYED)}
      onPress={() => onPress(item)}
      style={style}
    >
      {content}
    </Touchable>
  );
});

/** Its selections, then its own discounts. Its shares of the ticket's have no name. */
function detailsOf({ SELECTIONS, DISCOUNTS }: LineItem): [text: string, amount: number][] {
  const selections = [...(SELECTIONS ?? [])].sort(compareSequence);
  const discounts = (DISCOUNTS ?? []).filter(({ IS_TICKET_DISCOUNT }) => !IS_TICKET_DISCOUNT);
  return [
    ...selections.map(({ OPTION_NAME, QUANTITY, AMOUNT }): [string, number] => [
      `${OPTION_NAME ?? ""}${times(QUANTITY)}`,
      AMOUNT,
    ]),
    ...discounts.map(({ NAME, QUANTITY, AMOUNT }): [string, number] => [
      `${NAME ?? "Discount"}${times(QUANTITY)}`,
      -AMOUNT,
    ]),
  ];
}

const times = (quantity = 1) => (quantity > 1 ? ` x${quantity}` : "");

const styles = StyleSheet.create({
  card: { overflow: "hidden", borderWidth: 1, borderRadius: RADIUS, borderColor: COLORS.BORDER },
  title: { flexShrink: 0, paddingVertical: SPACE.M, textAlign: "center", backgroundColor: COLORS.NON_ACTIVE },
  item: {
    minHeight: TOUCH,
    justifyContent: "center",
    paddingVertical: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderTopWidth: 1,
    borderColor: COLORS.BORDER,
  },
  highlighted: { backgroundColor: `${COLORS.ACCENT}40` },
  row: { flexDirection: "row", gap: SPACE.M },
  fill: { flex: 1 },
  name: textStyle({ fontSize: 17, lineHeight: 22, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK }),
  detail: textStyle({ fontSize: 14, lineHeight: 19, color: COLORS.KDS_DARK_GRAY }),
  paid: { textDecorationLine: "line-through" },
});
