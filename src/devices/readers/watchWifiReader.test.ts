/*
 * Follows the watch through a change of readers under fake timers, by the paths that it asks the
 * back office for.
 */
import { request } from "@/backoffice/request";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateDeviceSettings } from "@/store/slices/shop";
import { watchWifiReader } from "./watchWifiReader";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);
/** What was asked since the last look. */
const asked = () =>
  jest
    .mocked(request)
    .mock.calls.splice(0)
    .map(([path]) => path);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test("follows the internet reader that the register has now, and frees one that still waits for a card", async () => {
  setRunning({ store: null });
  const { dispatch, getState } = setupStore({});
  const isOnline = () => getState().hardware.wifiReader;
  const end = watchWifiReader();
  // Without a reader in the settings nothing is polled.
  await wait(60_000);
  expect(asked()).toEqual([]);

  jest.mocked(request).mockRejectedValueOnce(new Error("Network request failed"));
  jest.mocked(request).mockResolvedValue({ status: "online", action: { type: "process_payment_intent" } });
  dispatch(updateDeviceSettings({ WIFI_READER: "old" }));
  // The first look fails at once and the second comes 1000 ms later. It is the first to get an
  // answer, so it also cancels the waiting payment.
  await wait(1000);
  expect([isOnline(), asked()]).toEqual([
    true,
    ["terminal/reader/old", "terminal/reader/old", "terminal/reader/old/cancel"],
  ]);
  await wait(30_000);
  expect(asked()).toEqual(["terminal/reader/old"]); // what it waits for now is wanted

  jest.mocked(request).mockResolvedValue({ status: "offline", action: null });
  dispatch(updateDeviceSettings({ WIFI_READER: "new" }));
  // Offline from the moment of the change, before the new reader has been asked about.
  expect(isOnline()).toBe(false);
  // Looks at 0 and 1000 ms; the pause then doubles, so the third would come at 3000.
  await wait(1500);
  expect(asked()).toEqual(["terminal/reader/new", "terminal/reader/new"]);

  end();
  await wait(60_000);
  expect(asked()).toEqual([]);
});
