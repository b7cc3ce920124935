import { AppState as System } from "react-native";
import type { AppState, AppStateName } from "./contracts";

// The system may not know it yet while the app starts.
const named = (state: string): AppStateName => (state === "inactive" || state === "background" ? state : "active");

export const appState: AppState = {
  current: () => named(System.currentState),
  onChange(listener) {
    const subscription = System.addEventListener("change", (state) => listener(named(state)));
    return () => subscription.remove();
  },
};
