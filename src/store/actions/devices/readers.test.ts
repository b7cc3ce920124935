import { request } from "@/backoffice/request";
import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { updateCartTax } from "@/store/slices/cart";
import { updateReaderPings } from "@/store/slices/connection";
import { updateSocketConnected } from "@/store/slices/hardware";
import { sendDisplay } from "./display";
import { getWifiReaderStatus, setupCardReaders } from "./readers";

jest.mock("@/backoffice/request");

const answer = jest.mocked(request);
beforeEach(() => {
  jest.useFakeTimers();
  answer.mockReset().mockResolvedValue(undefined);
});
afterEach(() => jest.clearAllTimers());

const FRONT = { ID: 7, MODE: "FRONT", TARGET_DEVICE_ID: 10, DATE_ARCHIVED: null };
const paths = () => answer.mock.calls.map(([path]) => path);

function setup(saved: object = {}) {
  setRunning({ store: null, peerServer: null });
  return setupStore({ shop: { device: { ID: 10 } }, ...saved } as SavedState);
}

test("a reader that misses its pings is graded down, and one that answers is not", async () => {
  answer.mockResolvedValueOnce([FRONT]);
  const { dispatch, getState } = setup({ hardware: { connected: true }, connection: { readerStatus: "CONNECTED" } });
  const level = () => getState().connection.readerStatus;
  dispatch(setupCardReaders());
  expect(level()).toBeNull();
  await jest.advanceTimersByTimeAsync(1_000);
  expect(paths()).toEqual(["readers", "readers/ping/7"]);
  await jest.advanceTimersByTimeAsync(15_000); // the first is missed, the second has just gone out
  expect(level()).toBe("SLOW");
  expect(paths()).toContain("readers/dropped/7");
  await jest.advanceTimersByTimeAsync(14_000);
  expect(level()).toBe("DISCONNECTED");
  dispatch(updateReaderPings({})); // answered
  await jest.advanceTimersByTimeAsync(15_000);
  expect(level()).toBe("DISCONNECTED");
  dispatch(updateSocketConnected(false));
  const sent = paths().length;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(paths()).toHaveLength(sent);
});

test("a device without an internet reader asks for none", async () => {
  expect(await setup().dispatch(getWifiReaderStatus())).toBeNull();
  expect(await setup({ shop: { deviceSettings: { WIFI_READER: null } } }).dispatch(getWifiReaderStatus())).toBeNull();
  expect(answer).not.toHaveBeenCalled();
  const { dispatch } = setup({ shop: { deviceSettings: { WIFI_READER: "tmr_1" } } });
  answer.mockResolvedValueOnce({ status: "online", action: null });
  expect(await dispatch(getWifiReaderStatus())).toBe("online");
  answer.mockRejectedValueOnce(new Error("Network request failed"));
  expect(await dispatch(getWifiReaderStatus())).toBeNull();
});

test.each([
  ["nobody", {}, [], []],
  ["a hosted display", { IS_FRONT_FACING_HOST_DEVICE: "1" }, [], ["displays/state"]],
  ["its front reader", {}, [FRONT], ["displays/state"]],
  ["nobody at another register's reader", {}, [{ ...FRONT, TARGET_DEVICE_ID: 11 }], []],
  ["nobody at an archived reader", {}, [{ ...FRONT, DATE_ARCHIVED: 5 }], []],
  ["nobody but the companion app", { IS_FRONT_FACING_HOST_DEVICE: "1", CARD_READER_V2: "1" }, [FRONT], []],
])("through the back office, the sale is shown to %s", (_whom, deviceSettings, readers, posts) => {
  setup({ shop: { device: { ID: 10 }, deviceSettings }, hardware: { readers } }).dispatch(sendDisplay("cart"));
  jest.advanceTimersByTime(1);
  expect(paths()).toEqual(posts);
});

test("the companion app gets the sale as it was, and the totals as they are", () => {
  const { dispatch, getState } = setup();
  const { cart } = getState();
  const write = jest.fn(() => Promise.reject("TIMEOUT"));
  setRunning({ peerServer: { write, on: jest.fn(), off: jest.fn(), isClosed: jest.fn(), close: jest.fn() } });
  dispatch(sendDisplay("cart"));
  expect(write.mock.calls).toEqual([["route", "cart"]]);
  dispatch(updateCartTax(false));
  jest.advanceTimersByTime(100);
  expect(write.mock.calls.slice(1)).toEqual([
    ["cart", cart],
    ["total", { cart: 0, source: null, total: 0 }],
  ]);
});
