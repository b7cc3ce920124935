/*
 * Draws one pressable row for a gift card: its label with the owner's name below, a badge if the
 * patron at hand owns it, and the balance at the right. It keeps no state; what a press does is up
 * to the list that draws it.
 */
import type { ReactElement } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents } from "@/records/common";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

interface Props {
  /** The card's number; or a text that is styled already. */
  label: string | ReactElement;
  balance: Cents;
  /**
   * Null, undefined or an empty name leaves the second line out.
   */
  ownerName?: string | null;
  /** It belongs to the patron at hand. */
  patronCard?: boolean;
  /**
   * The whole row is the touch target, badge and balance included.
   */
  onPress: () => void;
}

/** A gift card in a list to choose from. */
export const GiftCard = ({ label, balance, ownerName, patronCard, onPress }: Props) => (
  <Touchable onPress={onPress} style={styles.row}>
    <View style={styles.names}>
      {typeof label === "string" ? <TaveText style={styles.text}>{label}</TaveText> : label}
      {ownerName ? (
        <TaveText numberOfLines={1} style={styles.owner}>
          {ownerName}
        </TaveText>
      ) : null}
    </View>
    {patronCard ? <TaveText style={styles.badge}>Patron Card</TaveText> : null}
    <TaveText style={styles.text}>{toDollars(balance, true)}</TaveText>
  </Touchable>
);

const styles = StyleSheet.create({
  row: { minHeight: 64, flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingHorizontal: SPACE.S },
  names: { flex: 1 },
  text: { fontSize: 20, fontWeight: "500" },
  owner: { fontSize: 14, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  badge: {
    overflow: "hidden",
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.M,
    borderRadius: RADIUS,
    fontSize: 14,
    color: WHITE,
    backgroundColor: COLORS.ACCENT,
  },
});
