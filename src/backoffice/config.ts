import { device } from "@/platform/device";
import { getStore } from "@/running";

/** The app's one version number; `package.json` has the same. */
export const VERSION = "1.11.56-1a";

/** The back office that this build talks to. All else that differs between them follows from it. */
type BuildMode = "PRODUCTION" | "STAGING" | "REGRESSION" | "BETA" | "QE" | "LOCAL";

// The bundler puts a build's settings in place of the exact text `process.env.EXPO_PUBLIC_...`: write it out.

export const getMode = (): BuildMode => (process.env.EXPO_PUBLIC_MODE || "LOCAL") as BuildMode;

/** In production; otherwise the app shows its mode and offers to leave the test channels. */
export const isLive = (): boolean => getMode() === "PRODUCTION";

const testKeys = () => ({
  STRIPE_LIVE_MODE: false,
  /** With which the card processor knows this app. */
  STRIPE_KEY: process.env.EXPO_PUBLIC_TEST_CARD_KEY ?? "test_000000000000000000000000",
  /** With which the tickets service knows this app. */
  APPLICATION_KEY: process.env.EXPO_PUBLIC_TEST_APPLICATION_KEY ?? "test000000000000000000000000",
});

const liveKeys = () => ({
  STRIPE_LIVE_MODE: true,
  STRIPE_KEY: process.env.EXPO_PUBLIC_CARD_KEY ?? "",
  APPLICATION_KEY: process.env.EXPO_PUBLIC_APPLICATION_KEY ?? "",
});

/** Real cards are charged in the modes that use the live keys. */
export const getConfig = () => (["PRODUCTION", "REGRESSION", "BETA"].includes(getMode()) ? liveKeys() : testKeys());

/** An address to which paths are appended. A setting may lack the "/" at its end. */
export const base = (address = "") => address.replace(/\/*$/, "/");

/** The addresses of the back offices. A build for a real one has them set: `release/settings.js` sees to it. */
export const servers = {
  production: () => base(process.env.EXPO_PUBLIC_PRODUCTION_API),
  productionLive: () => base(process.env.EXPO_PUBLIC_PRODUCTION_LIVE),
  test: () => base(process.env.EXPO_PUBLIC_TEST_API),
  beta: () => base(process.env.EXPO_PUBLIC_BETA_API),
  qe: () => base(process.env.EXPO_PUBLIC_QE_API),
  /** In a browser the server that the page came from, else the developer's machine. Its API lies under "api/". */
  local: () => base(device.servedFrom ?? process.env.EXPO_PUBLIC_LOCAL_SERVER ?? "http://localhost:6969"),
};

/** What the paths of requests are appended to. */
export function getURL(): string {
  switch (getMode()) {
    case "PRODUCTION":
      return servers.production();
    case "STAGING":
    case "REGRESSION":
      return servers.test();
    case "BETA":
      return servers.beta();
    case "QE":
      return servers.qe();
    default:
      return `${servers.local()}api/`;
  }
}

/** Where the real-time events come from. */
export function getShortURL(): string {
  if (getMode() === "PRODUCTION") return servers.productionLive();
  return getMode() === "LOCAL" ? servers.local() : getURL();
}

/** Where the digits of a keyed card go. The local back office stands in for the processor. */
export const getCardProcessorURL = (): string =>
  base(
    process.env.EXPO_PUBLIC_CARD_API ??
      (getMode() === "LOCAL" ? `${servers.local()}processor` : "https://api.stripe.com/v1"),
  );

/** The town of the demo's café is on no other map: the demo draws it. Elsewhere, undefined: maps have their own tiles. */
export const getTownTiles = (): string | undefined =>
  getMode() === "LOCAL" && !process.env.EXPO_PUBLIC_MAP_TILES
    ? `${servers.local()}maps/tiles/{z}/{x}/{y}.png`
    : undefined;

/** The accounts that see a ticket's button for developers; in the setting, with commas between them. */
export const DEVELOPER_ACCOUNT_IDS = (process.env.EXPO_PUBLIC_DEVELOPER_ACCOUNTS?.split(",") ?? []).map(Number);

/** The page on which a customer sees a ticket, and pays it. The demo back office serves it beside the app. */
export function getTicketPage(uniqueID: string): string {
  const usual = getMode() === "LOCAL" ? servers.local() : "https://pay.tavero.example";
  return `${base(process.env.EXPO_PUBLIC_PAYMENT_SITE ?? usual)}ticket/${uniqueID}`;
}

/** Under which name the user token is stored. */
export const getAuthenticationToken = (): string => (getMode() === "QE" ? "qe-token" : "user-token");

/** The tickets service's name for the back office: on Android every mode but QE has its own. */
const getAndroidApiMode = (): string =>
  ["LOCAL", "STAGING", "BETA", "REGRESSION"].includes(getMode()) ? getMode() : "LIVE";
const getApiMode = (): string => (getMode() === "BETA" ? "LIVE" : getAndroidApiMode());
export const getKestrelTicketsMode = (): string => (device.os === "android" ? getAndroidApiMode() : getApiMode());

type UpdateChannel = "Production" | "Staging" | "Regression" | "Beta";

const unset = (channel: string) => channel.padEnd(38, "0");

/** What the running app reads of its own description (the rest is in `app.config.ts`): the keys of the update channels. */
export const AppConfig: { codePush: Record<typeof device.os, Record<UpdateChannel, string>> } = {
  codePush: {
    android: {
      Production: process.env.EXPO_PUBLIC_ANDROID_PRODUCTION_UPDATES ?? unset("android-production-"),
      Staging: process.env.EXPO_PUBLIC_ANDROID_STAGING_UPDATES ?? unset("android-staging-"),
      Regression: process.env.EXPO_PUBLIC_ANDROID_REGRESSION_UPDATES ?? unset("android-regression-"),
      Beta: process.env.EXPO_PUBLIC_ANDROID_BETA_UPDATES ?? unset("android-beta-"),
    },
    ios: {
      Production: process.env.EXPO_PUBLIC_IOS_PRODUCTION_UPDATES ?? unset("ios-production-"),
      Staging: process.env.EXPO_PUBLIC_IOS_STAGING_UPDATES ?? unset("ios-staging-"),
      Regression: process.env.EXPO_PUBLIC_IOS_REGRESSION_UPDATES ?? unset("ios-regression-"),
      Beta: process.env.EXPO_PUBLIC_IOS_BETA_UPDATES ?? unset("ios-beta-"),
    },
    web: {
      Production: unset("web-production-"),
      Staging: unset("web-staging-"),
      Regression: unset("web-regression-"),
      Beta: unset("web-beta-"),
    },
  },
};

const channels: { [Mode in BuildMode]?: UpdateChannel } = {
  PRODUCTION: "Production",
  STAGING: "Staging",
  REGRESSION: "Regression",
  BETA: "Beta",
};

/** The channel that this device follows: the one chosen for it, else its mode's. LOCAL and QE have none. */
export function getCodePushToken(): string | null {
  const channel = channels[getMode()];
  return getStore()?.getState().auth.codePushToken || (channel ? AppConfig.codePush[device.os][channel] : null);
}
