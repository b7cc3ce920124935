/*
 * Reads sizes and colour scheme from React Native, and wraps each subscription in a function that
 * ends it.
 */
import { Appearance, Dimensions } from "react-native";
import type { AppWindow } from "./contracts";

export const appWindow: AppWindow = {
  size: () => ({ window: Dimensions.get("window"), screen: Dimensions.get("screen") }),
  isDark: () => Appearance.getColorScheme() === "dark",
  onResize(listener) {
    const subscription = Dimensions.addEventListener("change", listener);
    return () => subscription.remove();
  },
  onAppearance(listener) {
    const subscription = Appearance.addChangeListener(({ colorScheme }) => listener(colorScheme === "dark"));
    return () => subscription.remove();
  },
  // Overrides the device's scheme for the app, so isDark says false from then on.
  forceLight: () => Appearance.setColorScheme("light"),
};
