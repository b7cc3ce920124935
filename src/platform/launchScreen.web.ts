import type { LaunchScreen } from "./contracts";

/** The page may show an element with this id until the app is there. */
const ID = "launch-screen";

export const launchScreen: LaunchScreen = {
  hide() {
    const screen = typeof document === "undefined" ? null : document.getElementById(ID);
    if (!screen) return;
    screen.animate({ opacity: [1, 0] }, 250).onfinish = () => screen.remove();
  },
};
