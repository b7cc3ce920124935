/*
 * Checks which addresses, keys and update channel follow from the build's mode. The settings are
 * read from the environment at each call, so a test can switch modes after the import; the
 * channels' keys are the exception, being read once on loading.
 */
import { setRunning } from "@/running";
import type { Store } from "@/store/setupStore";
import { version } from "../../package.json";
import { getCodePushToken, getConfig, getShortURL, getTownTiles, getURL, isLive, VERSION } from "./config";

const settings = process.env;

beforeEach(() => {
  // A copy, so that what a test sets is gone when the old object is put back.
  process.env = {
    ...settings,
    EXPO_PUBLIC_PRODUCTION_API: "https://api.chain.example/",
    EXPO_PUBLIC_PRODUCTION_LIVE: "https://live.chain.example", // either way of writing an address will do
    EXPO_PUBLIC_BETA_API: "https://beta.chain.example/office",
    EXPO_PUBLIC_QE_API: "https://qe.chain.example/",
  };
});

afterEach(() => {
  process.env = settings;
  setRunning({ store: null });
});

test("the package and the app name the same version", () => expect(VERSION).toBe(version));

test.each([
  ["PRODUCTION", true, "https://api.chain.example/", "https://live.chain.example/"],
  ["BETA", true, "https://beta.chain.example/office/", "https://beta.chain.example/office/"],
  ["QE", false, "https://qe.chain.example/", "https://qe.chain.example/"],
  ["LOCAL", false, "http://localhost:6969/api/", "http://localhost:6969/"],
])("%s has its own addresses and keys", (mode, chargesCards, url, shortUrl) => {
  process.env.EXPO_PUBLIC_MODE = mode;
  expect(getConfig().STRIPE_LIVE_MODE).toBe(chargesCards);
  // Locally "api/" is appended for requests, while the events come from the server's root.
  expect(getURL()).toBe(url);
  expect(getShortURL()).toBe(shortUrl);
  expect(isLive()).toBe(mode === "PRODUCTION");
  expect(getTownTiles() !== undefined).toBe(mode === "LOCAL"); // no real back office draws maps
});

test("a device follows the update channel chosen for it, else its mode's", () => {
  // No mode is set, which means LOCAL, and that has no channel.
  expect(getCodePushToken()).toBeNull();
  process.env.EXPO_PUBLIC_MODE = "BETA";
  expect(getCodePushToken()).toMatch(/beta/);
  // The mode is still BETA here, so this shows that the stored choice goes first.
  setRunning({ store: { getState: () => ({ auth: { codePushToken: "chosen" } }) } as unknown as Store });
  expect(getCodePushToken()).toBe("chosen");
});
