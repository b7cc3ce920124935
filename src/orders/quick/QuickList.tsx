import { type ReactNode, useDeferredValue, useState } from "react";
import { RefreshControl, ScrollView, StyleSheet, useWindowDimensions, View, type ViewStyle } from "react-native";
import type { KitchenTicket } from "@/store/kitchenTickets";
import { Standing } from "@/ui/buttons/Standing";
import { usePlaces } from "@/ui/lists/usePlaces";
import { SPACE } from "@/ui/sizes";

interface Props {
  tickets: KitchenTicket[];
  /** Of a grid that scrolls down. Without them it is one row that scrolls sideways. */
  columns?: number;
  renderCard: (ticket: KitchenTicket) => ReactNode;
  /** Loads the tickets anew. */
  reload: () => void;
  loading: boolean;
}

const GAP = SPACE.M;
const LONG_WIDTH = 300;
const GRID_HEIGHT = 350;
/** In a low window the cards give way down to this, so that two rows show with their footers. */
const LEAST_GRID_HEIGHT = 280;

/** Any number of cards of one size. Only those in view and next to it are drawn: where the others are is arithmetic. */
export function QuickList({ tickets, columns, renderCard, reload, loading }: Props) {
  const places = usePlaces(tickets, ({ ID }) => ID);
  const window = useWindowDimensions();
  const [passed, setPassed] = useState(0);
  const [height, setHeight] = useState(window.height);
  const gridHeight = Math.max(LEAST_GRID_HEIGHT, Math.min(GRID_HEIGHT, Math.floor(height / 2) - GAP));
  // A step is a row of the grid, or a long card.
  const step = (columns ? gridHeight : LONG_WIDTH) + GAP;
  const across = columns ?? 1;
  const steps = Math.ceil(tickets.length / across);
  const inView = Math.ceil((columns ? window.height : window.width) / step);
  const first = Math.max(0, Math.min(passed, steps - inView) - 1);
  const last = passed + inView;
  return (
    <View style={styles.list} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <ScrollView
        horizontal={!columns}
        contentContainerStyle={columns ? { height: steps * step } : { width: steps * step }}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent: { contentOffset } }) =>
          setPassed(Math.max(0, Math.floor((columns ? contentOffset.y : contentOffset.x) / step)))
        }
        refreshControl={<RefreshControl refreshing={loading} onRefresh={reload} />}
      >
        {tickets.slice(first * across, (last + 1) * across).map((ticket, at) => {
          const place = first + Math.floor(at / across);
          const where = columns
            ? { top: place * step, height: step, left: `${((at % across) * 100) / across}%`, width: `${100 / across}%` }
            : { top: 0, bottom: 0, left: place * step, width: step };
          return (
            <View key={ticket.ID} style={[styles.place, where as ViewStyle]}>
              <Standing since={places[first * across + at]!}>
                <Soon isInView={place < last}>{renderCard(ticket)}</Soon>
              </Standing>
            </View>
          );
        })}
      </ScrollView>
    </View>
  );
}

/** Out of view, a card is drawn after everything that the cook sees. */
const Soon = ({ isInView, children }: { isInView: boolean; children: ReactNode }) =>
  useDeferredValue(true, isInView) ? children : null;

const styles = StyleSheet.create({
  list: { flex: 1, margin: -GAP / 2 },
  place: { position: "absolute", padding: GAP / 2 },
});
