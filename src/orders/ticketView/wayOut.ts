import type { NavigatorScreenParams } from "@react-navigation/native";
import type { DrawerRoutes } from "@/records/routes";
import { getContentContainer } from "@/running";
import { openSheets } from "@/ui/dialogs/openSheets";

/**
 * The way from a ticket to another screen. Sheets lie above every screen, so it closes those that are open now, as they
 * hold the ticket. What comes up while the back office is asked, a lock or a message, stays.
 */
export function wayOut(): (to: NavigatorScreenParams<DrawerRoutes>) => void {
  const holders = openSheets();
  return (to) => {
    for (const sheet of holders) sheet.close();
    getContentContainer()?.navigate("Main", to);
  };
}

export const register = (screen: "Cart" | "Checkout"): NavigatorScreenParams<DrawerRoutes> => ({
  screen: "Register",
  params: { screen, pop: true },
});
