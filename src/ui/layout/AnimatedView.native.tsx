import Animated from "react-native-reanimated";

export const AnimatedView = Animated.View;
