import { View } from "react-native";
import type { CSSAnimationKeyframes } from "react-native-reanimated";
import { AnimatedView } from "./AnimatedView";

/** Two cubes that walk around each other while something goes on. */
export const Spinner = ({ color, size = 20 }: { color: string; size?: number }) => (
  <View role="progressbar" aria-label="Loading" style={{ width: size, height: size }}>
    <View style={{ transform: [{ scale: size / SIZE }], transformOrigin: "top left" }}>
      {[0, PERIOD / 2].map((lead) => (
        <AnimatedView key={lead} style={[cube, { backgroundColor: color, animationDelay: `${-lead}ms` }]} />
      ))}
    </View>
  </View>
);

/** As it is drawn, before it is made as large as asked for. */
const SIZE = 48;
const CUBE = 20;
const WAY = SIZE - CUBE;
const PERIOD = 1800;

const at = (x: number, y: number, turn: number, scale: number) => ({
  transform: `translateX(${x}px) translateY(${y}px) rotate(${turn}deg) scale(${scale})`,
});

const around: CSSAnimationKeyframes = {
  "0%": at(0, 0, 0, 1),
  "25%": at(WAY, 0, -90, 0.5),
  "50%": at(WAY, WAY, -180, 1),
  "75%": at(0, WAY, -270, 0.5),
  "100%": at(0, 0, -360, 1),
};

const cube = {
  position: "absolute",
  width: CUBE,
  height: CUBE,
  animationName: around,
  animationDuration: `${PERIOD}ms`,
  animationIterationCount: "infinite",
  animationTimingFunction: "ease-in-out",
} as const;
