import { type ReactNode, useRef, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { KitchenText } from "../kitchen/KitchenText";

/** So near to the end counts as at it. */
const NEAR = 5;
/** How far a tap on the hint scrolls. */
const STEP = 150;

/** Scrolls a card's lines, and says so as long as some lie below its edge: also those that a table orders later. */
export function MoreItems({ children }: { children: ReactNode }) {
  const list = useRef<ScrollView>(null);
  const measures = useRef({ contentHeight: 0, scrollViewHeight: 0, currentScroll: 0 }).current;
  const [hasMore, setMore] = useState(false);
  const measure = (change: Partial<typeof measures>) => {
    const { contentHeight, scrollViewHeight, currentScroll } = Object.assign(measures, change);
    const isAtBottom = scrollViewHeight + currentScroll >= contentHeight - NEAR;
    setMore(scrollViewHeight > 0 && !isAtBottom);
  };
  return (
    <View style={styles.area}>
      <ScrollView
        ref={list}
        nestedScrollEnabled
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => measure({ scrollViewHeight: nativeEvent.layout.height })}
        onContentSizeChange={(_, contentHeight) => measure({ contentHeight })}
        onScroll={({ nativeEvent }) => measure({ currentScroll: nativeEvent.contentOffset.y })}
      >
        {children}
      </ScrollView>
      {hasMore && (
        <Touchable
          room
          onPress={() => list.current?.scrollTo({ y: measures.currentScroll + STEP })}
          style={styles.hint}
        >
          <Icon name="arrow-down" size={14} color={COLORS.ACCENT} />
          <KitchenText style={styles.text}>More Items</KitchenText>
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, minHeight: 72 },
  hint: {
    position: "absolute",
    bottom: SPACE.S,
    alignSelf: "center",
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingVertical: 6,
    paddingHorizontal: SPACE.L,
    borderRadius: 100,
    backgroundColor: WHITE,
    boxShadow: SHADOWS.CHIP,
  },
  text: { fontSize: 16, color: COLORS.ACCENT },
});
