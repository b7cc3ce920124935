import { FlashList, type FlashListRef } from "@shopify/flash-list";
import { memo, type ReactElement, type Ref } from "react";
import { StyleSheet } from "react-native";
import { GiftCard } from "@/customers/giftCards/GiftCard";
import type { PaymentSource } from "@/records/checkout";
import type { GiftCardRecord, Patron } from "@/records/customers";
import { getGiftCardBalance } from "@/store/actions/checkout/giftCards";

export const inGroups = (number: string) => number.replace(/(.{4})(?=.)/g, "$1 ");

export const isPatronCard = (card: GiftCardRecord, patron: Patron | null) =>
  Boolean(patron?.GIFT_CARDS?.some(({ ID }) => ID === card.ID));

interface Props {
  cards: GiftCardRecord[];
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
  <FlashList
    {...list}
    data={cards}
    keyExtractor={({ ID }) => String(ID)}
    keyboardShouldPersistTaps="handled"
    maintainVisibleContentPosition={{ disabled: true }}
    onEndReachedThreshold={0.5}
    ListFooterComponent={footer}
    style={styles.list}
    renderItem={({ item: card }) => (
      <GiftCard
        label={
          card.PAN_ID ? inGroups(card.PAN_ID) : ["Digital Gift Card", patron?.FULL_NAME].filter(Boolean).join(" - ")
        }
        isMatch={match !== null && card.PAN_ID === match}
        name={card.FULL_NAME}
        patronCard={isPatronCard(card, patron)}
        balance={getGiftCardBalance(card, sources)}
        onPress={() => onChoose(card)}
      />
    )}
  />
));

const styles = StyleSheet.create({ list: { flex: 1 } });
