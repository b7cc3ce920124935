import type { NativeStackNavigationOptions } from "@react-navigation/native-stack";
import { WHITE } from "../colors";

/** For every stack of screens: one replaces the other at once, and only the app's own buttons lead back. */
export const stackOptions: NativeStackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  animation: "none",
  keyboardHandlingEnabled: true, // or an iPad shows it again when somebody comes back to a field
  contentStyle: { backgroundColor: WHITE },
};
