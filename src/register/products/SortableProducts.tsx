import { type ReactNode, useCallback } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedRef } from "react-native-reanimated";
import Sortable from "react-native-sortables";
import type { Product } from "@/records/menu";
import { SPACE } from "@/ui/sizes";

interface Props {
  products: Product[];
  /** Not imported here: what this file shares with the register would be loaded with the app's first page. */
  renderCard: (product: Product) => ReactNode;
  columns: number;
  onPress: (product: Product) => void;
  /** Gets all products in their new order. */
  onSort: (products: Product[]) => void;
}

/** The height of a tile with the room around it, by the number of columns. */
const HEIGHTS: Record<number, number> = { 2: 150, 3: 150, 4: 150, 5: 170, 6: 160, 7: 150 };

/** Tiles that can be dragged around. A drag begins with a longer touch, so that the page still scrolls and takes taps. */
export function SortableProducts({ products, renderCard, columns, onPress, onSort }: Props) {
  const scrollView = useAnimatedRef<Animated.ScrollView>();
  const height = HEIGHTS[columns];
  const renderItem = useCallback(
    ({ item }: { item: Product }) => (
      <Sortable.Touchable onTap={() => onPress(item)} role="button" aria-label={item.NAME}>
        <View style={[styles.cell, { height }]}>{renderCard(item)}</View>
      </Sortable.Touchable>
    ),
    [height, renderCard, onPress],
  );
  return (
    <Animated.ScrollView ref={scrollView} contentContainerStyle={styles.content}>
      <Sortable.Grid
        key={columns}
        columns={columns}
        data={products}
        keyExtractor={keyOf}
        renderItem={renderItem}
        scrollableRef={scrollView}
        activeItemScale={1.05}
        inactiveItemOpacity={1}
        activationAnimationDuration={100}
        dropAnimationDuration={100}
        onDragEnd={({ data, fromIndex, toIndex }) => fromIndex !== toIndex && onSort(data)}
      />
    </Animated.ScrollView>
  );
}

const keyOf = ({ ID }: Product) => String(ID);

const styles = StyleSheet.create({
  content: { paddingHorizontal: SPACE.M / 2, paddingBottom: 84 },
  cell: { padding: SPACE.M / 2 },
});
