/*
 * Tests which printer a scan's result selects and which reader flag a disconnect clears, both read
 * from the store that the hooks reach by themselves.
 */
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateReader, updateWifiReader } from "@/store/slices/hardware";
import { updateDeviceSettings } from "@/store/slices/shop";
import { checkDevicesConnected, getStripeSettings } from "./driverHooks";

beforeEach(() => setRunning({ store: null }));

/**
 * The missing name must not throw, and of the two names that begin with "TM" the first has to win,
 * hence address "3".
 */
const found = [
  { name: null, address: "1" },
  { name: "Speaker", address: "2" },
  { name: "TM-m30", address: "3" },
  { name: "TM-T88", address: "4" },
];

test.each([
  ["a list", found, "3"],
  ["a list as JSON", JSON.stringify(found), "3"],
  ["no printer", found.slice(0, 2), null],
  ["a text that is no JSON", "TM-m30", null],
  ["JSON that is no list", "null", null],
  ["nothing", undefined, null],
])("a scan finds %s", (_, devices, printer) => {
  const { getState } = setupStore();
  checkDevicesConnected({ devices });
  expect(getState().hardware.printer).toBe(printer);
});

test.each([
  [null, { reader: false, wifiReader: true }],
  ["tmr_1", { reader: true, wifiReader: false }],
])("a lost reader counts as gone, with the internet reader %s", (WIFI_READER, hardware) => {
  // The setting decides which reader is meant. Both flags start as true, so the expected pair
  // shows that just one was cleared.
  const { dispatch, getState } = setupStore();
  dispatch(updateDeviceSettings({ WIFI_READER }));
  dispatch(updateReader(true));
  dispatch(updateWifiReader(true));
  getStripeSettings().onUnexpectedReaderDisconnect();
  expect(getState().hardware).toMatchObject(hardware);
});
