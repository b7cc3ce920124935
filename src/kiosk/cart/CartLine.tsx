/*
 * Draws one line of the cart with its picture, options, notes and price, where a tap on the body
 * reports the line for changing and a tap on the bin reports it for removal.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { Picture } from "@/platform/Picture";
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, GRAY, LINE_WHITE, PALE_ACCENT } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

interface Props {
  line: LineItem;
  onPress: (line: LineItem) => void;
  onRemove: (line: LineItem) => void;
}

/**
 * The memo compares props by identity, so a line is drawn again when its object or a handler is
 * replaced. The cart screen passes handlers that are fields of its instance; inline functions
 * there would defeat this.
 */
export const CartLine = memo(({ line, onPress, onRemove }: Props) => {
  const { NAME, QUANTITY, NOTES, AMOUNT } = line;
  // Automatic variants are left out, and a selection without a modifier ID sorts as 0, ahead of
  // positive IDs. An option taken twice reads like "Shot (2)". The filter makes a new array, so
  // the sort does not reorder the line's own selections. Without selections the text is empty and
  // no row is drawn.
  const summary = summarize(line);
  return (
    <View style={styles.line}>
      <Touchable onPress={() => onPress(line)} style={styles.touch}>
        <View style={styles.picture}>
          <Picture uri={getObjectImage(line, "LOGO", "appicon.png")} width={96} height={80} />
        </View>
        <View style={styles.texts}>
          <TaveText>{QUANTITY > 1 ? `${NAME} (x${QUANTITY})` : NAME}</TaveText>
          {summary ? <TaveText style={styles.detail}>{summary}</TaveText> : null}
          {NOTES ? <TaveText style={styles.detail}>{`Notes: ${NOTES}`}</TaveText> : null}
        </View>
        <TaveText>{toDollars(AMOUNT, true)}</TaveText>
      </Touchable>
      <Icon
        name="trash-alt"
        size={22}
        width={56}
        height={56}
        color={COLORS.TICKET_BACK}
        label={`Remove ${NAME}`}
        onTouch={() => onRemove(line)}
      />
    </View>
  );
});

/** The chosen options, group by group. */
const summarize = ({ SELECTIONS }: LineItem): string =>
  SELECTIONS.filter(({ MODIFIER_TYPE }) => MODIFIER_TYPE !== CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT)
    .sort((a, b) => (a.MODIFIER_ID ?? 0) - (b.MODIFIER_ID ?? 0))
    .map(({ OPTION_NAME, QUANTITY }) => (QUANTITY > 1 ? `${OPTION_NAME} (${QUANTITY})` : OPTION_NAME))
    .join(", ");

const styles = StyleSheet.create({
  line: { flexDirection: "row", alignItems: "center", gap: SPACE.S, borderBottomWidth: 1, borderColor: LINE_WHITE },
  touch: { flex: 1, flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingVertical: SPACE.M },
  picture: { borderRadius: RADIUS, overflow: "hidden", backgroundColor: PALE_ACCENT },
  texts: { flex: 1, gap: 2 },
  detail: { fontSize: 17, fontWeight: "400", color: GRAY },
});
