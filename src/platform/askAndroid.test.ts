/*
 * Runs the native permission request against mocks that record alerts and requests; every name but
 * "new" counts as refused before.
 */
import type { AlertButton } from "./contracts";

const mockAlerts: AlertButton[][] = [];
const mockAsked: string[] = [];
jest.mock("./alert", () => ({
  systemAlert: (_title: string, _message: string, buttons: AlertButton[]) => mockAlerts.push(buttons),
}));
jest.mock("react-native", () => ({
  TurboModuleRegistry: {
    get: () => ({ shouldShowRequestPermissionRationale: async (name: string) => name !== "new" }),
  },
  PermissionsAndroid: {
    RESULTS: { GRANTED: "granted" },
    async request(name: string) {
      mockAsked.push(name);
      return "granted";
    },
  },
}));

test("who has refused before reads why, and may refuse again", async () => {
  const { askAndroid } = require("./askAndroid.native") as typeof import("./askAndroid.native");
  const ask = (name: string) =>
    askAndroid(name as never, { title: "Camera", message: "", buttonPositive: "Ok", buttonNegative: "Cancel" });
  expect(await ask("new")).toBe(true);
  const answers = [ask("first"), ask("second")];
  // Both calls first await the check for an earlier refusal: this lets them get past it, so that
  // their alerts exist below.
  await Promise.resolve().then(() => {});
  expect(mockAsked).toEqual(["new"]);
  // Button 0 is "Cancel" and ends the first call without a request; button 1 lets the second go
  // on.
  mockAlerts[0]![0]!.onPress!();
  mockAlerts[1]![1]!.onPress!();
  expect(await Promise.all(answers)).toEqual([false, true]);
  expect(mockAsked).toEqual(["new", "second"]);
});
