import type { StackNavigationOptions } from "@react-navigation/stack";
import { WHITE } from "../colors";

/** For every stack of screens: one replaces the other at once, and only the app's own buttons lead back. */
export const stackOptions: StackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  animation: "none",
  cardStyle: { flex: 1, backgroundColor: WHITE }, // or a browser would let a screen grow with its content
};
