import type { RouteProp } from "@react-navigation/native";
import type { DisplayRoutes } from "@/records/routes";
import { type LocationSettings, locationSetting } from "@/records/settings";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import type { DisplayState } from "@/store/slices/display";
import { isOver } from "./displayNavigate";

/** What every screen of the display gets: the register's sale, and never this tablet's own `shop` or `menu`. */
export type SaleProps = Connected<"display" | "checkout" | "ticket">;
export const withSale = setupReduxConnection(["display", "checkout", "ticket"]);

export type RouteProps<Screen extends keyof DisplayRoutes> = SaleProps & { route: RouteProp<DisplayRoutes, Screen> };

export const settingsOf = ({ initial }: DisplayState): LocationSettings => initial?.settings ?? {};

export const patronOf = ({ state }: DisplayState) => state?.checkout?.patron ?? null;

/** The ticket of a sale that is paid, until the cashier begins the next. */
export const finishedTicketOf = ({ state }: DisplayState) => state?.checkout?.ticket ?? null;

/** Who is greeted before they order. */
export const greetedOf = (display: DisplayState) => (isOver(display.state?.checkout) ? null : patronOf(display));

/** What the location calls its points. */
export const pointsWordOf = (display: DisplayState): string =>
  locationSetting(settingsOf(display), "LOYALTY_POINTS_VERBIAGE") || "points";

export const hasRedeemRules = (display: DisplayState): boolean =>
  locationSetting(settingsOf(display), "ADVANCED_LOYALTY_ENABLED") === "1";

/** Tells one payment from the next, also where the states between them were lost. */
export const paymentOf = ({ ticket, checkout: { source } }: SaleProps): string =>
  [ticket.uniqueID, ticket.sources.length, source.TYPE, source.CONTENT, source.AMOUNT].join();

/** How long a success is shown before the display moves on. */
export const SUCCESS_MS = 2500;

/** For a choice that didn't get through. */
export const NOT_SENT = "That didn't reach the register. Please try again.";
