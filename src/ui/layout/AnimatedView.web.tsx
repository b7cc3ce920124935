import { type ComponentProps, type Ref, useMemo } from "react";
import { StyleSheet, View, type ViewProps, type ViewStyle } from "react-native";
import type Animated from "react-native-reanimated";

interface Props extends Omit<ViewProps, "style"> {
  ref?: Ref<View>;
  style?: ComponentProps<typeof Animated.View>["style"];
}

/**
 * Browsers animate by themselves; the library that tablets need for it weighs as much as all of React. Both understand
 * keyframes and times that are written as in CSS.
 */
export function AnimatedView({ style, ...props }: Props) {
  const { animationName, ...rest } = StyleSheet.flatten(style) as ViewStyle & { animationName?: object };
  const moves = useMemo(
    () => StyleSheet.create({ moves: { animationKeyframes: animationName } as ViewStyle }).moves,
    [animationName],
  );
  return <View {...props} style={[rest, moves]} />;
}
