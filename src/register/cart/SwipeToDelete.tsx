import { type ReactNode, useLayoutEffect, useState } from "react";
import { Animated, PanResponder, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";

interface Props {
  /** Whose row it is. A list gives the row of one that left its view to another one: that starts at rest. */
  id: string | number;
  onPress: () => void;
  onDelete: () => void;
  children: ReactNode;
}

/** How far the row moves. */
const WIDTH = 100;

/** A row to tap, and to swipe to the left: it then moves off its "Delete". */
export function SwipeToDelete({ id, onPress, onDelete, children }: Props) {
  const [moved, move] = useState(0);
  const [swipe] = useState(() => makeSwipe(move));
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs when the row changes hands
  useLayoutEffect(() => swipe.reset, [id, swipe]);
  const scale = (moved / WIDTH) * 0.7;
  // While it rests, a row is as plain as can be: a cart may have a hundred.
  return (
    <View style={moved > 0 && styles.row}>
      {moved > 0 && (
        <Touchable onPress={onDelete} style={styles.area}>
          <MarlText dm style={[styles.word, { transform: [{ scale }] }]}>
            Delete
          </MarlText>
        </Touchable>
      )}
      <View {...swipe.handlers} style={[styles.content, moved > 0 && { transform: [{ translateX: -moved }] }]}>
        <Touchable onPress={() => swipe.press(onPress)}>{children}</Touchable>
      </View>
    </View>
  );
}

function makeSwipe(move: (moved: number) => void) {
  const place = new Animated.Value(0);
  place.addListener(({ value }) => move(value));
  let start = 0;
  let isSwipe = false;
  const settle = (end: number) => {
    start = end;
    Animated.timing(place, { toValue: end, duration: 160, useNativeDriver: false }).start();
  };
  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponderCapture: () => {
      isSwipe = false;
      return false;
    },
    // Only sideways: up and down the list scrolls.
    onMoveShouldSetPanResponderCapture: (_event, { dx, dy }) => {
      isSwipe ||= Math.abs(dx) > 10 && Math.abs(dx) > 2 * Math.abs(dy);
      return isSwipe;
    },
    onPanResponderMove: (_event, { dx }) => place.setValue(Math.min(WIDTH, Math.max(0, start - dx))),
    onPanResponderRelease: (_event, { dx, vx }) => settle(start - dx - vx * 100 > WIDTH / 2 ? WIDTH : 0),
    onPanResponderTerminate: () => settle(0),
    onPanResponderTerminationRequest: () => false,
  });
  /** A tap on a row that stands open closes it. A browser also reports a click where a mouse ends its swipe. */
  const press = (onPress: () => void) => {
    if (isSwipe) return;
    if (start > 0) settle(0);
    else onPress();
  };
  const reset = () => {
    start = 0;
    place.setValue(0);
  };
  return { handlers: panHandlers, press, reset };
}

const styles = StyleSheet.create({
  // A mouse that swipes selects no text. Only browsers know this style.
  content: { ...({ userSelect: "none" } as object) },
  row: { overflow: "hidden", backgroundColor: COLORS.TICKET_BACK },
  area: {
    position: "absolute",
    top: 0,
    right: 0,
    bottom: 0,
    width: WIDTH,
    alignItems: "center",
    justifyContent: "center",
  },
  word: { fontSize: 32, fontWeight: "700", color: WHITE },
});
