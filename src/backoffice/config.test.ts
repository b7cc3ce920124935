import { setRunning } from "@/running";
import type { Store } from "@/store/setupStore";
import { version } from "../../package.json";
import { getCodePushToken, getConfig, getShortURL, getTownTiles, getURL, isLive, VERSION } from "./config";

afterEach(() => {
  delete process.env.EXPO_PUBLIC_MODE;
  setRunning({ store: null });
});

test("the package and the app name the same version", () => expect(VERSION).toBe(version));

test.each([
  ["PRODUCTION", true, /^https:\/\/api\./, /^https:\/\/live\./],
  ["BETA", true, /^https:\/\/beta\./, /^https:\/\/beta\./],
  ["QE", false, /^https:\/\/qe\./, /^https:\/\/qe\./],
  ["LOCAL", false, /:6969\/api\/$/, /:6969\/$/],
])("%s has its own addresses and keys", (mode, chargesCards, url, shortUrl) => {
  process.env.EXPO_PUBLIC_MODE = mode;
  expect(getConfig().STRIPE_LIVE_MODE).toBe(chargesCards);
  expect(getURL()).toMatch(url);
  expect(getShortURL()).toMatch(shortUrl);
  expect(isLive()).toBe(mode === "PRODUCTION");
  expect(getTownTiles() !== undefined).toBe(mode === "LOCAL"); // no real back office draws maps
});

test("a device follows the update channel chosen for it, else its mode's", () => {
  expect(getCodePushToken()).toBeNull();
  process.env.EXPO_PUBLIC_MODE = "BETA";
  expect(getCodePushToken()).toMatch(/beta/);
  setRunning({ store: { getState: () => ({ auth: { codePushToken: "chosen" } }) } as unknown as Store });
  expect(getCodePushToken()).toBe("chosen");
});
