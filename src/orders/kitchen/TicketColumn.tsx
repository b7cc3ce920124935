import { memo, type ReactNode, useDeferredValue, useRef, useState } from "react";
import { RefreshControl, ScrollView, StyleSheet, useWindowDimensions, View } from "react-native";
import { type KitchenTicket, keyOf } from "@/store/kitchenTickets";
import { Standing } from "@/ui/buttons/Standing";
import { LONG_AGO } from "@/ui/buttons/strayTaps";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import type { KitchenCardProps } from "./KitchenCard";
import TicketCard from "./TicketCard";

interface Props extends Pick<KitchenCardProps, "completeRef" | "onPress"> {
  tickets: KitchenTicket[];
  started: boolean;
  /** Said while there is none. */
  empty: string;
  /** Loads the tickets anew. */
  reload: () => void;
  loading: boolean;
  /** Called once a ticket is taken back to work. */
  refresh?: () => void;
}

/** Of a card that hasn't been drawn yet. */
const USUAL_HEIGHT = 280;
/** How far beyond the view cards are drawn, and how far one has to scroll until the column looks for others. */
const SPARE = 500;
const STEP = 100;

/**
 * Any number of tickets below each other. Only those in view and next to it are drawn, and count their seconds: the
 * others are free room. A list that measures takes twice as long for each event.
 */
export const TicketColumn = memo(function TicketColumn(props: Props) {
  const { tickets, started, empty, completeRef, onPress, reload, loading, refresh } = props;
  const heights = useRef(new Map<string, number>()).current;
  const moves = useRef(new Map<string, number>()).current;
  const window = useWindowDimensions();
  const [height, setHeight] = useState(window.height);
  const [view, setView] = useState({ tickets, top: 0, follows: 0 });
  if (view.tickets !== tickets)
    setView({ ...view, tickets, follows: view.follows + shift(view, tickets, heights, moves) });

  let top = 0;
  let room = 0;
  const cards: ReactNode[] = [];
  for (const ticket of tickets) {
    const key = keyOf(ticket);
    const cardHeight = heights.get(key) ?? USUAL_HEIGHT;
    const isAt = (start: number, spare: number) => top + cardHeight > start - spare && top < start + height + spare;
    const isWithin = (spare: number) => isAt(view.top, spare) || isAt(view.follows, spare);
    if (isWithin(SPARE)) {
      if (room) cards.push(<View key={`above ${key}`} style={{ height: room }} />);
      room = 0;
      cards.push(
        <Place
          key={key}
          ticket={ticket}
          started={started}
          completeRef={completeRef}
          onPress={onPress}
          refresh={refresh}
          isInView={isWithin(STEP)}
          heights={heights}
          since={moves.get(key) ?? LONG_AGO}
        />,
      );
    } else room += cardHeight;
    top += cardHeight;
  }
  return (
    <ScrollView
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const start = Math.floor(nativeEvent.contentOffset.y / STEP) * STEP;
        if (start !== view.top || start !== view.follows) setView({ tickets, top: start, follows: start });
      }}
      maintainVisibleContentPosition={{ minIndexForVisible: 0, autoscrollToTopThreshold: 10 }}
      refreshControl={<RefreshControl refreshing={loading} onRefresh={reload} />}
    >
      {cards}
      {tickets.length === 0 && <TaveText style={styles.empty}>{empty}</TaveText>}
      <View style={{ height: room + (window.width > window.height ? END : TIGHT_END) }} />
    </ScrollView>
  );
});

/**
 * How far the cards in view go up or down when others above them come or go. The view follows them, so that a cook
 * touches what he was about to; where it doesn't, the cards at its old place are drawn, too. Notes when the others move,
 * and when one comes between them.
 */
function shift(
  view: { tickets: KitchenTicket[]; follows: number },
  next: KitchenTicket[],
  heights: Map<string, number>,
  moves: Map<string, number>,
) {
  const tops = (tickets: KitchenTicket[]) => {
    let top = 0;
    return tickets.map((ticket) => {
      const start = top;
      top += heights.get(keyOf(ticket)) ?? USUAL_HEIGHT;
      return [keyOf(ticket), start] as const;
    });
  };
  const places = new Map(tops(next));
  const before = new Map(tops(view.tickets));
  const staying = [...before].filter(([key]) => places.has(key));
  const anchor = view.follows > 0 && staying.find(([, top]) => top >= view.follows);
  const length = anchor ? places.get(anchor[0])! - anchor[1] : 0;
  const end = Math.max(...staying.map(([key]) => places.get(key)!));
  for (const [key, top] of places) {
    const old = before.get(key);
    if (old === undefined ? top < end : top !== old + length) moves.set(key, performance.now());
  }
  return length;
}

interface PlaceProps extends Pick<Props, "started" | "completeRef" | "onPress" | "refresh"> {
  ticket: KitchenTicket;
  isInView: boolean;
  heights: Map<string, number>;
  since: number;
}

/** One card. Out of view, it is drawn after everything that the cook sees. */
const Place = memo(function Place({ isInView, heights, since, ...card }: PlaceProps) {
  const isDrawn = useDeferredValue(true, isInView);
  return (
    <View
      style={styles.place}
      onLayout={({ nativeEvent }) => heights.set(keyOf(card.ticket), nativeEvent.layout.height)}
    >
      <Standing since={since}>{isDrawn ? <TicketCard {...card} /> : <View style={styles.soon} />}</Standing>
    </View>
  );
});

/** Room after the last card. */
const END = SPACE.M;
/** In a narrow window two rows of buttons float over the column: it can scroll clear of them. */
const TIGHT_END = 156;

const styles = StyleSheet.create({
  place: { paddingTop: SPACE.M, paddingHorizontal: SPACE.M },
  soon: { height: USUAL_HEIGHT },
  empty: {
    marginTop: 160,
    paddingHorizontal: SPACE.XL,
    textAlign: "center",
    fontWeight: "500",
    color: COLORS.TEXT_DARK_GRAY,
  },
});
