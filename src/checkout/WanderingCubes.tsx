/*
 * Animates two squares along the corners of a larger square, without state or timers in the
 * component. Both run the same keyframes, half a round apart.
 */
import { StyleSheet, View } from "react-native";
import Animated, { type CSSAnimationKeyframes } from "react-native-reanimated";
import { COLORS } from "@/ui/colors";

const SIZE = 48;
const CUBE = 20;
/**
 * How far a cube moves along each side: 48 - 20 = 28, so that it ends flush with the edge.
 */
const WAY = SIZE - CUBE;
/**
 * Milliseconds for one round. Half of it, 900, is the second cube's negative delay: it starts as
 * if already halfway, in the opposite corner.
 */
const PERIOD = 1800;

/** Two cubes that walk around each other while something long goes on. */
export const WanderingCubes = () => (
  <View style={styles.room} role="progressbar" aria-label="Loading">
    {[0, PERIOD / 2].map((lead) => (
      <Animated.View key={lead} style={[styles.cube, walk, { animationDelay: -lead }]} />
    ))}
  </View>
);

/**
 * The order counts: moving before turning keeps `x` and `y` along the sides of the room, however
 * far the cube has turned.
 */
const at = (x: number, y: number, turn: number, scale: number) => ({
  transform: [{ translateX: x }, { translateY: y }, { rotate: `${turn}deg` }, { scale }],
});

/**
 * The last frame looks like the first, as -360 degrees is a full turn, so the round repeats
 * without a jump.
 */
const around: CSSAnimationKeyframes = {
  "0%": at(0, 0, 0, 1),
  "25%": at(WAY, 0, -90, 0.5),
  "50%": at(WAY, WAY, -180, 1),
  "75%": at(0, WAY, -270, 0.5),
  "100%": at(0, 0, -360, 1),
};

const walk = {
  animationName: around,
  animationDuration: PERIOD,
  animationIterationCount: "infinite",
  animationTimingFunction: "ease-in-out",
} as const;

const styles = StyleSheet.create({
  room: { width: SIZE, height: SIZE },
  cube: { position: "absolute", width: CUBE, height: CUBE, backgroundColor: COLORS.ACCENT },
});
