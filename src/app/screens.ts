import { type ComponentType, lazy } from "react";
import SettingsScreen from "@/settings/SettingsScreen";
import type { DrawerRoutes } from "./routes";

/** Browsers load it beside the rest, so that a new tablet's first page is there sooner. */
export const loadRegister = () =>
  import("@/register/RegisterLayout").then((file) => ({ default: file.RegisterLayout }));

/**
 * The screens of the register area, the first one in front at the start. Whoever adds one gives it its line here and its
 * name in `DrawerRoutes`; the side menu then shows it by itself.
 */
export const screens: { name: keyof DrawerRoutes; component: ComponentType }[] = [
  { name: "Register", component: lazy(loadRegister) },
  { name: "Settings", component: SettingsScreen },
];
