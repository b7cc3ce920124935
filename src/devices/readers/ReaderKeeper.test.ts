/*
 * Runs the keeper against a fake SDK and under fake timers, so that its pauses pass at once. The
 * SDK's operations write into a shared list of calls, its listeners are kept in another, and tell
 * plays an event to them. The back office's answer is mocked with the reader records of each test.
 * Since the fake SDK is one object for the whole file, these lists are emptied before each test.
 */
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import type { BluetoothReader, ReaderEvents, ReaderSdk } from "@/platform/contracts";
import { useReaderSdk as browserSdk } from "@/platform/readerSdk.web";
import { exampleDevices, exampleLocation } from "@/records/examples";
import { exampleReader } from "@/records/examples/devices";
import type { CardReader } from "@/records/readers";
import { getStore, setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updatePairing, upsertCardReader } from "@/store/slices/hardware";
import { ReaderKeeper } from "./ReaderKeeper";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

/**
 * The front device is the register, the kitchen one the self-order stand, and the bar one belongs
 * to neither.
 */
const { front, bar, kitchen } = exampleDevices;
const record = (SERIAL_NUMBER: string, more: Partial<CardReader> = {}): CardReader => ({
  ...exampleReader,
  TYPE: "BLUETOOTH",
  SERIAL_NUMBER,
  ...more,
});

/**
 * Cancelling, disconnecting and looking up a permission leave no entry here.
 */
let calls: unknown[];
let listeners: [event: string, handler: (detail: never) => void][];
/**
 * The permission that the user withholds; undefined when all are given.
 */
let refused: string | undefined;
/** Those that can't be connected. */
let broken: string[];

const sdk: ReaderSdk = {
  ...browserSdk(),
  async askPermission(permission, title) {
    // Noted before the answer, so a refused question counts as well.
    calls.push(title);
    return permission !== refused;
  },
  isAllowed: async (permission) => permission !== refused,
  initialize: async () => calls.push("initialize"),
  addListener(event, handler) {
    const listener: (typeof listeners)[number] = [event, handler];
    listeners.push(listener);
    // Takes out this very entry, so an empty list shows that whoever listened has unsubscribed.
    return () => void listeners.splice(listeners.indexOf(listener), 1);
  },
  discoverReaders: async () => calls.push("discover"),
  cancelDiscovering: async () => ({}),
  async connectBluetoothReader({ serialNumber = "", batteryLevel }, location) {
    calls.push(`connect ${serialNumber} at ${location}`);
    if (broken.includes(serialNumber)) return { error: "BLUETOOTH_ERROR" };
    // Comes before the connection is returned, so the keeper already counts as connected when it
    // goes on.
    tell("didChangeConnectionStatus", "connected");
    return { reader: { serialNumber, batteryLevel } };
  },
  disconnectReader: async () => {},
  installAvailableUpdate: async () => calls.push("update"),
};

function tell<Event extends keyof ReaderEvents>(event: Event, detail: ReaderEvents[Event]) {
  // Goes through a copy, as a handler may unsubscribe while it is being told.
  for (const [heard, handler] of [...listeners]) if (heard === event) handler(detail as never);
}

/**
 * Reports readers as discovered and gives what the keeper did about that report alone. Advancing
 * by 0 ms lets its pending promises go on.
 */
const inReach = async (...serials: string[]) => {
  const readers: BluetoothReader[] = serials.map((serialNumber) => ({ serialNumber, batteryLevel: 0.855 }));
  calls = [];
  tell("didUpdateDiscoveredReaders", readers);
  await jest.advanceTimersByTimeAsync(0);
  return calls;
};

function setup(records: CardReader[], entry?: "kiosk") {
  jest.mocked(request).mockResolvedValue(records);
  setRunning({ store: null });
  // The two places differ in device and in Stripe location, so a connect entry shows which of them
  // was used.
  const store = setupStore({
    shop: { device: front, location: exampleLocation },
    kiosk: {
      device: kitchen,
      location: { ...exampleLocation, STRIPE_LOCATION_ID: "tml_kiosk", CATEGORIES: [], REDEEM_RULES: [] },
    },
  });
  const keeper = new ReaderKeeper(sdk, entry);
  // Not awaited: it goes on searching until the keeper is ended.
  keeper.start();
  return { keeper, hardware: () => store.getState().hardware };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  [calls, listeners, refused, broken] = [[], [], undefined, []];
});
afterEach(() => jest.useRealTimers());

test("connects this register's readers that work, and follows them until it ends", async () => {
  const { keeper, hardware } = setup([
    record("A"),
    record("B"),
    record("ARCHIVED", { DATE_ARCHIVED: 1 }),
    record("FOREIGN", { TARGET_DEVICE_ID: bar.ID }),
    record("WIFI", { TYPE: "WIFI" }),
  ]);
  // Two pauses of 2500 ms lie between the permissions and the first search. The SDK is initialized
  // once before them and again by the search itself.
  await jest.advanceTimersByTimeAsync(5000);
  expect(calls).toEqual([
    "Location Access",
    "Bluetooth Access",
    "Bluetooth Access",
    "initialize",
    "initialize",
    "discover",
  ]);

  broken = ["B"];
  // Readers are tried in the order reported. B fails and is passed over without an update, and A
  // still gets its turn.
  expect(await inReach("ARCHIVED", "B", "WIFI", "FOREIGN", "A")).toEqual([
    "connect B at tml_example",
    "connect A at tml_example",
    "update",
  ]);
  expect(hardware()).toMatchObject({ reader: true, readerBattery: 0.855 });
  tell("didReportReaderSoftwareUpdateProgress", 0.4);
  expect(hardware().updatePercent).toBe(0.4);
  tell("didFinishInstallingUpdate", undefined);
  expect(hardware().updatePercent).toBeNull();

  calls = [];
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls).toEqual([]); // it has one
  tell("didChangeConnectionStatus", "notConnected");
  expect(hardware().reader).toBe(false);
  // The search wakes every 5000 ms, so the loss is noticed within one such pause.
  await jest.advanceTimersByTimeAsync(5000);
  expect(calls).toContain("discover");

  keeper.end();
  calls = [];
  await jest.advanceTimersByTimeAsync(60_000);
  expect([listeners, calls]).toEqual([[], []]);
});

// The number tells how many questions were asked before the keeper stopped: location comes first,
// scan third after location and connect. As the calls are no more than that, nothing was
// initialized either.
test.each([
  ["location", "Location", 1],
  ["scan", "Bluetooth", 3],
])("starts nothing until the user has given the permission for %s", async (permission, name, asked) => {
  refused = permission;
  setup([record("A")]);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(systemAlert).toHaveBeenCalledWith(
    `${name} Permission Required`,
    `Please enable ${name.toLowerCase()} services in settings`,
  );
  expect([calls.length, listeners]).toEqual([asked, []]);
  refused = undefined; // in the system's settings
  // The permission is looked up again within 5 seconds, and the two pauses of 2500 ms follow,
  // which makes 10 at most.
  await jest.advanceTimersByTimeAsync(15_000);
  expect(await inReach("A")).toEqual(["connect A at tml_example", "update"]);
});

test("a self-order stand has its own readers, and a register without one never looks for any", async () => {
  const records = [record("A", { TARGET_DEVICE_ID: kitchen.ID })];
  setup(records, "kiosk");
  await jest.advanceTimersByTimeAsync(5000);
  expect(await inReach("A")).toEqual(["connect A at tml_kiosk", "update"]);

  calls = [];
  // The stand's keeper is still running, but it holds its reader and so doesn't search. The
  // register owns none of the records and has nothing to look for.
  setup(records);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(calls).not.toContain("discover");
});

test("a tablet that starts before its router does finds its reader later", async () => {
  // Applies to the first request only; the records that setup provides answer the second.
  jest.mocked(request).mockRejectedValueOnce(new Error("Network request failed"));
  const { hardware } = setup([record("A")]);
  // 5 seconds until the records are first asked for, and 30 more until they are asked for again.
  await jest.advanceTimersByTimeAsync(35_000);
  await inReach("A");
  expect(hardware().reader).toBe(true);
});

test("a register that is left at once leaves nothing behind", async () => {
  const { keeper } = setup([record("A")]);
  // Falls into the first pause, after which the keeper sees that it is over and neither listens
  // nor loads anything.
  await jest.advanceTimersByTimeAsync(1000);
  keeper.end();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(listeners).toEqual([]);
  expect(request).not.toHaveBeenCalled();
});

test("it rests while a reader is being paired, learns of the new one, and lets go of it once it is removed", async () => {
  const disconnect = jest.spyOn(sdk, "disconnectReader");
  setup([]);
  const { dispatch } = getStore()!;
  await jest.advanceTimersByTimeAsync(20_000);
  dispatch(updatePairing(true));
  dispatch(upsertCardReader(record("NEW")));
  // The new reader is known by now, but connecting it would disturb the pairing.
  expect(await inReach("NEW")).toEqual([]);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(calls).toEqual([]);

  dispatch(updatePairing(false));
  await jest.advanceTimersByTimeAsync(5000);
  expect(calls).toContain("discover");
  expect(await inReach("NEW")).toContain("connect NEW at tml_example");

  // The keeper has already disconnected once as it started, and that must not count here.
  disconnect.mockClear();
  dispatch(upsertCardReader(record("NEW", { DATE_ARCHIVED: 1 })));
  // No time needs to pass, as the keeper compares the records within the dispatch.
  expect(disconnect).toHaveBeenCalledTimes(1);
  expect(await inReach("NEW")).toEqual([]);
});
