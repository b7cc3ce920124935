/*
 * Starts a signed-in device and picks its root screen by the name of the route. A route without an
 * entry in the table, such as `Entry`, renders nothing.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import type { ComponentType } from "react";
import type { Routes } from "@/records/routes";
import { askToLogOut } from "./AppDrawer";
import { startUp } from "./startUp";

export { openPeerLink } from "@/realtime/peerListeners";

export const startSignedIn = () => startUp(() => askToLogOut());

type Props = NativeStackScreenProps<Routes, keyof Routes>;

/** A device is one of these. With `require` it never runs the code of the others. */
const screens: Partial<Record<keyof Routes, () => ComponentType<Pick<Props, "navigation">>>> = {
  Setup: () => require("@/access/SetupScreen").default,
  Main: () => require("./AppDrawer").AppDrawer,
  Kiosk: () => require("@/kiosk/KioskLayout").default,
  Display: () => require("@/display/DisplayLayout").default,
};

export function SignedInScreen({ route, navigation }: Props) {
  // This runs at each render, but `require` gives the same module each time, so the screen keeps
  // its state.
  const Screen = screens[route.name]?.();
  return Screen && <Screen navigation={navigation} />;
}
