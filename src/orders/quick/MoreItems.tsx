import { type ReactNode, useRef, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { KitchenText } from "../kitchen/KitchenText";

/** So near to the end counts as at it. */
const NEAR = 5;
/** How far a tap on the hint scrolls. */
const STEP = 150;

/**
 * Scrolls a card's lines, and says so as long as some lie below its edge: also those that a table orders later. The hint
 * has room of its own below them, which stays when they are read to their end: they must not move under a finger.
 */
export function MoreItems({ children }: { children: ReactNode }) {
  const list = useRef<ScrollView>(null);
  const measures = useRef({ room: 0, contentHeight: 0, scrollViewHeight: 0, currentScroll: 0 }).current;
  const [{ isLong, hasMore }, setState] = useState({ isLong: false, hasMore: false });
  const measure = (change: Partial<typeof measures>) => {
    const { room, contentHeight, scrollViewHeight, currentScroll } = Object.assign(measures, change);
    const next = {
      isLong: room > 0 && contentHeight > room,
      hasMore: room > 0 && contentHeight > room && scrollViewHeight + currentScroll < contentHeight - NEAR,
    };
    if (next.isLong !== isLong || next.hasMore !== hasMore) setState(next);
  };
  return (
    <View style={styles.area} onLayout={({ nativeEvent }) => measure({ room: nativeEvent.layout.height })}>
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
      {isLong && (
        <View style={styles.strip}>
          {hasMore && (
            <Touchable onPress={() => list.current?.scrollTo({ y: measures.currentScroll + STEP })} style={styles.hint}>
              <Icon name="arrow-down" size={14} color={COLORS.ACCENT} />
              <KitchenText style={styles.text}>More Items</KitchenText>
            </Touchable>
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, minHeight: 72 },
  strip: { height: 32, borderTopWidth: 1, borderColor: COLORS.BORDER },
  hint: { flex: 1, flexDirection: "row", alignItems: "center", justifyContent: "center", gap: SPACE.S },
  text: { fontSize: 16, color: COLORS.ACCENT },
});
