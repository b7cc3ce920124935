import type { NavigatorScreenParams } from "@react-navigation/native";
import type { BarcodeParams } from "@/register/BarcodeScreen";

/** The root screens, with their parameters. Whatever changes the mode replaces the whole stack with one of them. */
export type Routes = {
  Entry: NavigatorScreenParams<EntryRoutes> | undefined;
  Setup: undefined;
  Main: NavigatorScreenParams<DrawerRoutes> | undefined;
  Kiosk: undefined;
  Display: undefined;
};

/** The way to sign in. */
export type EntryRoutes = {
  Loading: undefined;
  Landing: undefined;
  Phone: undefined;
  Token: undefined;
};

/** The register area's screens. */
export type DrawerRoutes = {
  Register: NavigatorScreenParams<RegisterRoutes> | undefined;
  Settings: undefined;
  Tickets: undefined;
};

/** Selling: the products beside the cart, and what lies on top of them. */
export type RegisterRoutes = {
  Cart: undefined;
  Checkout: undefined;
  Barcode: BarcodeParams | undefined;
};

// Every `navigate` of the app is checked against them.
declare global {
  namespace ReactNavigation {
    interface RootParamList extends Routes {}
  }
}
