import { createContext, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { ScrollView, StyleSheet, useWindowDimensions, View } from "react-native";
import { Standing } from "../buttons/Standing";
import { SPACE } from "../sizes";
import { usePlaces } from "./usePlaces";

interface Props<Item> {
  items: readonly Item[];
  idOf: (item: Item) => unknown;
  columns: number;
  /** Of each row, with the 12 that lie between two rows. */
  rowHeight: number;
  renderItem: (item: Item) => ReactNode;
  /** What the items answer: another page or search begins at the top again. */
  question?: string;
  /** Left free beside the tiles, and below the last ones. */
  inset?: number;
}

/** How wide the tiles of the grid around are; 0 where that isn't known. */
export const TileWidth = createContext(0);

/** Rows drawn above and below those in view. */
const SPARE = 2;

/**
 * Any number of tiles or rows, of which only those in view are drawn. All have one height, so that none needs to be
 * measured: with thousands of products a page shows several times sooner than in a list that measures.
 */
export function TileGrid<Item>({ items, idOf, columns, rowHeight, renderItem, question, inset = 0 }: Props<Item>) {
  const places = usePlaces(items, idOf, question);
  const scrollView = useRef<ScrollView>(null);
  const window = useWindowDimensions();
  const [height, setHeight] = useState(window.height);
  const [width, setWidth] = useState(0);
  const [top, setTop] = useState({ row: 0, question });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the question is what moves the list
  useLayoutEffect(() => {
    scrollView.current?.scrollTo({ y: 0, animated: false });
  }, [question]);
  if (top.question !== question) setTop({ row: 0, question });

  const inView = Math.ceil(height / rowHeight);
  const rowCount = Math.ceil(items.length / columns);
  const first = Math.max(0, top.row - SPARE);
  const last = Math.min(rowCount, top.row + inView + (width && SPARE)); // none at first: what is in view shows sooner
  const rows = Array.from({ length: Math.max(0, last - first) }, (_, index) => first + index);
  return (
    <ScrollView
      ref={scrollView}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onLayout={({ nativeEvent: { layout } }) => {
        setHeight(layout.height);
        setWidth(layout.width);
      }}
      onScroll={({ nativeEvent }) => {
        const row = Math.max(0, Math.floor(nativeEvent.contentOffset.y / rowHeight));
        if (row !== top.row) setTop({ row, question });
      }}
      contentContainerStyle={{ height: rowCount * rowHeight + inset }}
    >
      <TileWidth value={width && (width - 2 * inset) / columns - SPACE.M}>
        {rows.map((row) => (
          // A row that leaves at one end comes back at the other with new tiles, which is cheaper than making them.
          <View
            key={row % (inView + 2 * SPARE)}
            style={[styles.row, { top: row * rowHeight, height: rowHeight, left: inset, right: inset }]}
          >
            {Array.from({ length: columns }, (_, column) => {
              const place = row * columns + column;
              const item = items[place];
              return (
                // biome-ignore lint/suspicious/noArrayIndexKey: the places are what stays
                <View key={column} style={styles.place}>
                  {item !== undefined && <Standing since={places[place]!}>{renderItem(item)}</Standing>}
                </View>
              );
            })}
          </View>
        ))}
      </TileWidth>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { position: "absolute", flexDirection: "row" },
  place: { flex: 1, padding: SPACE.M / 2 },
});
