/*
 * Keeps the launch screen up from import until `hide` fades it out.
 */
import { hide, preventAutoHideAsync, setOptions } from "expo-splash-screen";
import type { LaunchScreen } from "./contracts";

preventAutoHideAsync();

export const launchScreen: LaunchScreen = {
  hide() {
    setOptions({ fade: true, duration: 250 });
    hide();
  },
};
