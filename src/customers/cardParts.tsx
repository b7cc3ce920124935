// What the cards of patrons, gift cards and house accounts are made of.

import { type ReactNode, type Ref, useState } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import { Ticket } from "@/orders/ticketView/Ticket";
import type { TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { FullCenterModal } from "@/ui/dialogs/FullCenterModal";
import { CardTop } from "@/ui/layout/CardTop";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** A card in a dialog of its own. It gets what it scrolls in. */
export function CardModal(props: { ref: Ref<FullCenterModal>; children: (scrollRef: ScrollView | null) => ReactNode }) {
  return (
    <FullCenterModal ref={props.ref}>
      <CardScroll>{props.children}</CardScroll>
    </FullCenterModal>
  );
}

function CardScroll({ children }: { children: (scrollRef: ScrollView | null) => ReactNode }) {
  const [scrollRef, setScrollRef] = useState<ScrollView | null>(null);
  return (
    <KeyboardScrollView ref={setScrollRef} contentContainerStyle={styles.page}>
      {children(scrollRef)}
    </KeyboardScrollView>
  );
}

/** Once what takes the card's place has been drawn. */
export const scrollToTop = (view?: ScrollView | null) => void setTimeout(() => view?.scrollTo({ y: 0 }), 100);
export const scrollToEnd = (view?: ScrollView | null) => void setTimeout(() => view?.scrollToEnd(), 250);

/** A ticket in the place of the card that led to it. */
export const TicketPage = ({ ticket, onBack }: { ticket: TicketRecord; onBack: () => void }) => (
  <Ticket ticket={ticket} top={<CardTop onBack={onBack} />} />
);

/** Staff's own words about a customer. */
export const Notes = ({ caption, children }: { caption: string; children: string }) => (
  <View style={styles.notes}>
    <TaveText style={styles.caption}>{caption}</TaveText>
    <TaveText style={styles.noteText}>{children}</TaveText>
  </View>
);

/** What a tap on a row of a short table leads to. */
export const RowLink = ({ children }: { children: string }) => <TaveText style={styles.rowLink}>{children}</TaveText>;

const styles = StyleSheet.create({
  page: { paddingTop: SPACE.L, paddingBottom: 64, paddingHorizontal: 64 },
  rowLink: { flexShrink: 1, fontSize: 14, textAlign: "right", color: COLORS.ACCENT },
  notes: { marginTop: SPACE.L, gap: SPACE.XS },
  caption: { fontSize: 18 },
  noteText: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
