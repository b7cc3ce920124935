import { type ComponentType, lazy } from "react";
import SettingsScreen from "@/settings/SettingsScreen";
import { Register } from "./Register";
import type { DrawerRoutes } from "./routes";

/**
 * The screens of the register area, the first one in front at the start. Whoever adds one gives it its line here and its
 * name in `DrawerRoutes`; the side menu then shows it by itself.
 */
export const screens: { name: keyof DrawerRoutes; component: ComponentType }[] = [
  { name: "Register", component: Register },
  { name: "Settings", component: SettingsScreen },
  { name: "Tickets", component: lazy(() => import("@/orders/TicketScreen")) },
];
