import type { NavigatorScreenParams } from "@react-navigation/native";

/** The root screens, with their parameters. Whatever changes the mode replaces the whole stack with one of them. */
export type Routes = {
  Entry: NavigatorScreenParams<EntryRoutes> | undefined;
  Setup: undefined;
  Main: NavigatorScreenParams<DrawerRoutes> | undefined;
  Kiosk: undefined;
  Display: NavigatorScreenParams<DisplayRoutes> | undefined;
};

/** The way to sign in. */
export type EntryRoutes = {
  Loading: undefined;
  Landing: undefined;
  /** With why the code page has sent the user back. */
  Phone: { reason?: string } | undefined;
  Token: undefined;
};

/** The customer display's screens. */
export type DisplayRoutes = {
  Entry: undefined;
  Loading: undefined;
  Home: undefined;
  Cart: undefined;
  Rewards: undefined;
  Card: undefined;
  Tip: undefined;
  Custom: undefined;
  Receipt: undefined;
  /** The number is for signing in, for a receipt, or for the points of a finished sale. */
  Phone: { mode: "Cart" | "Receipt" } | ClaimParams;
  Email: { mode: "Receipt" };
  New: { phone: string } & ({ mode: "Cart" | "Home" } | ClaimParams);
  Signature: undefined;
  /** `checkmark`: it confirms a claim. */
  Complete: { checkmark: true } | undefined;
};

type ClaimParams = { mode: "Attach"; ticketId: number };

/** The register area's screens. */
export type DrawerRoutes = {
  Banks: undefined;
  /** `backTo`: where the drawer's "Back" leads. */
  Cash: { backTo?: "Banks" } | undefined;
  Checklists: undefined;
  Timesheets: undefined;
  Register: NavigatorScreenParams<RegisterRoutes> | undefined;
  Billing: undefined;
  GiftCards: undefined;
  Inventory: undefined;
  Labels: undefined;
  Supply: undefined;
  Loyalty: undefined;
  Messaging: undefined;
  Reports: undefined;
  Settings: undefined;
  Delivery: undefined;
  Tickets: undefined;
  Transactions: undefined;
};

/** Selling: the products beside the cart, and what lies on top of them. */
export type RegisterRoutes = {
  Cart: undefined;
  Checkout: undefined;
  Barcode: BarcodeParams | undefined;
};

/** The self-order stand's screens. */
export type KioskRoutes = Record<
  "Home" | "Info" | "Kiosk" | "Cart" | "Card" | "Rewards" | "Tip" | "Confirm",
  undefined
>;

export interface BarcodeParams {
  /** "Barcode": scans a product; else gift cards. */
  mode?: "Barcode";
  /** Gets the one code that is scanned. Without it the screen collects codes. */
  onScan?: (code: string) => void;
  /** Gets the collected codes, the newest first, once the user has gone back. */
  onBack?: (codes: string[]) => void;
}

// Every `navigate` of the app is checked against them.
declare global {
  namespace ReactNavigation {
    interface RootParamList extends Routes {}
  }
}
