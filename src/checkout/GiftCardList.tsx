/*
 * Draws the found gift cards as rows to press, each with its label, its owner and a balance worked
 * out from the card and the sale's `sources`. `question`, `onEndReached` and `ref` pass straight
 * through to `List`. `memo` compares props by identity, so a caller has to keep `cards`,
 * `sources`, `onChoose` and `footer` the same between draws, or the list is drawn again.
 */
import type { FlashListRef } from "@shopify/flash-list";
import { memo, type ReactElement, type Ref } from "react";
import { StyleSheet, View } from "react-native";
import { showCardNumber } from "@/customers/giftCards/cardLists";
import { GiftCard } from "@/customers/giftCards/GiftCard";
import type { PaymentSource } from "@/records/checkout";
import type { GiftCardRecord, Patron } from "@/records/customers";
import { getGiftCardBalance } from "@/store/actions/checkout/giftCards";
import { COLORS } from "@/ui/colors";
import { List } from "@/ui/lists/List";
import { TaveText } from "@/ui/text/TaveText";

/**
 * Cards are matched by `ID`, so another copy of the same record still counts. Without a patron, or
 * without `GIFT_CARDS`, the answer is false.
 */
export const isPatronCard = (card: GiftCardRecord, patron: Patron | null) =>
  Boolean(patron?.GIFT_CARDS?.some(({ ID }) => ID === card.ID));

interface Props {
  cards: GiftCardRecord[];
  /** The search that they answer. */
  question: string;
  patron: Patron | null;
  /** The sale's payments so far. */
  sources: PaymentSource[];
  /** The number that stands out, as after a scan. */
  match: string | null;
  onChoose: (card: GiftCardRecord) => void;
  onEndReached: () => void;
  footer: ReactElement | null;
  ref: Ref<FlashListRef<GiftCardRecord>>;
}

/** The cards to pay with, each with what it has left. A letter that is typed doesn't draw it anew. */
export const GiftCardList = memo(({ cards, patron, sources, match, onChoose, footer, ...list }: Props) => (
  <List
    {...list}
    data={cards}
    keyExtractor={({ ID }) => String(ID)}
    keyboardShouldPersistTaps="handled"
    maintainVisibleContentPosition={{ disabled: true }}
    onEndReachedThreshold={0.5}
    ListFooterComponent={footer}
    ItemSeparatorComponent={Line}
    style={styles.list}
    renderItem={({ item: card }) => (
      <GiftCard
        label={
          <TaveText numberOfLines={1} style={[styles.label, match !== null && card.PAN_ID === match && styles.match]}>
            {labelOf(card, patron)}
          </TaveText>
        }
        ownerName={card.FULL_NAME}
        patronCard={isPatronCard(card, patron)}
        balance={getGiftCardBalance(card, sources)}
        onPress={() => onChoose(card)}
      />
    )}
  />
));

/**
 * The number comes first: a patron's card with a `PAN_ID` shows that, not the patron's name. An
 * empty `PAN_ID` counts as none.
 */
function labelOf(card: GiftCardRecord, patron: Patron | null): string {
  if (card.PAN_ID) return showCardNumber(card.PAN_ID);
  return isPatronCard(card, patron) ? `Digital Gift Card - ${patron?.FULL_NAME}` : "Digital Gift Card";
}

/**
 * Made once, outside the list: a component made anew in each draw would be mounted anew, too.
 */
const Line = () => <View style={styles.line} />;

const styles = StyleSheet.create({
  list: { flex: 1 },
  line: { height: 1, backgroundColor: COLORS.BORDER },
  label: { fontSize: 20, fontWeight: "500" },
  match: { color: COLORS.ACCENT },
});
