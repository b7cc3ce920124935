/*
 * Runs the saving code against a device that is two plain objects, one for files and one for
 * secrets. A test dispatches actions, moves the fake clock until the delayed writes have ended,
 * and then looks at the raw texts or calls `restart`, which loads the modules afresh and restores
 * a store from them. The mocks share the device, so a test can make reading, sealing or storing
 * fail halfway. No write ends while the clock stands still: a call that waits for one is started
 * first and awaited once the clock moves.
 */
import type { KeyValueStore } from "@/platform/contracts";
import type { OfflineTicket } from "@/records/checkout";
import { exampleEmployees } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { ignore } from "@/values/ignore";

/** What lies on the device. Each write takes a while, and fails while `isFull`. */
const mockDevice = { files: {} as Record<string, string>, secrets: {} as Record<string, string>, isFull: false };
const mockWrites: string[] = [];
let mockUnreadable = "";
const mockAlert = jest.fn();

/**
 * The `mock` prefix matters: Jest lifts `jest.mock` above the other code and lets its factories
 * refer to outer variables only if they are named so.
 */
const mockStore = (place: "files" | "secrets"): KeyValueStore => ({
  async get(key) {
    if (key === mockUnreadable) throw new Error("Input/output error");
    return mockDevice[place][key] ?? null;
  },
  async set(key, value) {
    mockWrites.push(key);
    await new Promise((written) => setTimeout(written, 5));
    // Whether there is room is asked after the delay, and the value is stored last: a write that
    // fails leaves the earlier text as it was.
    if (mockDevice.isFull) throw new Error("No space left");
    mockDevice[place][key] = value;
  },
  remove: async (key) => void delete mockDevice[place][key],
});
jest.mock("@/platform/fileStorage", () => ({ fileStorage: mockStore("files") }));
jest.mock("@/platform/secureStorage", () => ({ secureStorage: mockStore("secrets") }));
/**
 * Its own inverse, so it can both close and open: "1234" lies on the device as "4321", and a
 * search for the plain text finds nothing.
 */
const mockReverse = async (text: string) => {
  if (mockUnreadable === "seal") throw new Error("The key store doesn't answer");
  return [...text].reverse().join("");
};
jest.mock("@/platform/seal", () => ({ seal: { close: mockReverse, open: mockReverse } }));
jest.mock("@/platform/alert", () => ({ systemAlert: mockAlert }));

/** Everything in memory is gone; what lies on the device is there. */
async function restart() {
  // Store, timers and the results of `once` live in the modules. Without fresh ones
  // `setupPersistStore` would hand out the store of the earlier start.
  jest.resetModules();
  const saving: typeof import("./savedState") = require("./savedState");
  const asides: typeof import("./asides") = require("./asides");
  const store = await saving.setupPersistStore();
  const dispatch = (type: string, payload?: unknown) => store.dispatch({ type, payload });
  return { ...saving, ...asides, dispatch, state: () => store.getState(), store };
}

const sale = (id: string) => ({ UNIQUE_ID: id, ITEMS: [] }) as unknown as OfflineTicket;

beforeEach(() => {
  Object.assign(mockDevice, { files: {}, secrets: {}, isFull: false });
  mockWrites.length = 0;
  mockUnreadable = "";
  mockAlert.mockClear();
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

test("a restart brings back the saved slices, and neither PINs nor credentials lie in the files", async () => {
  let app = await restart();
  app.dispatch("UPDATE_AUTH", { token: "user-token", device: "device-token", location: 5 });
  const device = { ID: 3, NAME: "Front", UNIQUE_ID: "device-token" }; // its unique id is its token
  app.dispatch("UPDATE_SHOP", { employee: exampleEmployees.manager, settings: { A: "1" }, device, devices: [device] });
  app.dispatch("UPDATE_CART", [{ ID: 1 }]);
  await jest.advanceTimersByTimeAsync(1100);
  expect(JSON.stringify(mockDevice.files)).not.toMatch(/user-token|device-token|"PIN"/);

  app = await restart();
  expect(app.state().auth).toMatchObject({ token: "user-token", device: "device-token", location: 5, kiosk: false });
  expect(app.state().shop).toMatchObject({ employee: null, settings: { A: "1" }, device: { ID: 3 } });
  expect(app.state().cart.items).toEqual([]);

  delete mockDevice.files.auth; // the app was removed and installed again; the system kept its secrets
  expect((await restart()).state().auth).toMatchObject({ token: null, device: null });
});

test("the employees come back with their PINs, and so does a punch's: neither can be read on the device", async () => {
  const { manager, cook } = exampleEmployees;
  const punch = { PIN: cook.PIN, EMPLOYEE_ROLE_ID: 4, TIMESTAMP: 5 };
  let app = await restart();
  app.dispatch("UPDATE_AUTH", { token: "user-token", location: 5 });
  app.dispatch("UPDATE_MANAGEMENT", { employees: [manager, cook] });
  app.dispatch("UPDATE_OFFLINE_TIMECARDS", [punch]);
  const readable = () => {
    const texts = JSON.stringify(mockDevice);
    return [manager, cook].flatMap(({ PIN, FULL_NAME }) => [PIN, FULL_NAME]).filter((text) => texts.includes(text));
  };
  await jest.advanceTimersByTimeAsync(1100);
  expect(readable()).toEqual([]);

  // From here the employees can't be opened, so this start comes up without them; their file stays
  // because an unchanged slice isn't written. The queue is written, though, and must carry along
  // the punch that it could not open.
  mockUnreadable = "seal";
  app = await restart();
  app.dispatch("UPDATE_OFFLINE_TICKETS", [sale("a")]); // writes the punch, too
  await jest.advanceTimersByTimeAsync(20);
  mockUnreadable = "";
  app = await restart();
  // Turned round, because a saved employee has only four fields, and each must agree with the full
  // example. A missing PIN would pass here, hence the next line.
  expect([manager, cook]).toMatchObject(app.state().management.employees);
  expect(app.state().management.employees.map(({ PIN }) => PIN)).toEqual([manager.PIN, cook.PIN]);
  expect(app.state().offline.timecards).toEqual([punch]);

  app.setAside(5, app.state().offline); // signed out
  app.dispatch("RESET_STORE");
  await jest.advanceTimersByTimeAsync(1100);
  expect(readable()).toEqual([]);
  app = await restart();
  expect(app.state().management.employees).toEqual([]);
  const taken: unknown[] = [];
  // Both at once: awaited alone, a call that waits for a write would never end, as nothing would
  // move the clock.
  await Promise.all([app.takeAside(5, ({ timecards }) => taken.push(timecards)), jest.advanceTimersByTimeAsync(100)]);
  expect(taken).toEqual([[punch]]);
});

test("signing out empties the secure storage as well", async () => {
  const app = await restart();
  app.dispatch("UPDATE_AUTH", { token: "user-token" });
  await jest.advanceTimersByTimeAsync(20);
  expect(mockDevice.secrets).toEqual({ credentials: expect.stringContaining("user-token") });
  app.dispatch("RESET_STORE");
  await jest.advanceTimersByTimeAsync(20);
  expect(mockDevice.secrets).toEqual({});
});

test("a device that can't read its sign-in asks, and forgets it only when told to", async () => {
  const app = await restart();
  app.dispatch("UPDATE_AUTH", { token: "user-token", device: "device-token", location: 5 });
  await jest.advanceTimersByTimeAsync(20);
  const answer = async (text: string) => {
    mockUnreadable = "credentials";
    // Not awaited yet: the start stands still at the question until a button is pressed.
    const started = restart();
    await jest.advanceTimersByTimeAsync(20);
    // Readable again before the answer, otherwise "Try Again" would run into the same error and
    // ask once more.
    mockUnreadable = "";
    const buttons: { text: string; onPress(): void }[] = mockAlert.mock.lastCall![2];
    buttons.find((button) => button.text === text)!.onPress();
    return (await started).state().auth;
  };
  expect(await answer("Try Again")).toMatchObject({ token: "user-token", device: "device-token", location: 5 });
  // The first answer left the secrets in place, so the question comes up a second time. Giving up
  // yields no credentials, and the rest of the sign-in is restored without them.
  expect(await answer("Log In Anew")).toMatchObject({ token: null, device: null });
});

test("what an older version saved, or what can't be read, gets initial values for the rest", async () => {
  Object.assign(mockDevice.files, { offline: JSON.stringify({ tickets: [sale("a")] }), menu: '{"products":[{' });
  const { offline, menu } = (await restart()).state();
  expect(offline).toMatchObject({ tickets: [sale("a")], timecards: [], crypt: null, forceMode: false });
  expect(menu.products).toEqual([]);
});

test("a product that an older version saved without its lists is whole before anybody sells it", async () => {
  const { latte } = exampleProducts;
  mockDevice.files.menu = JSON.stringify({ products: [{ ...latte, NAME: null, CUSTOMIZATIONS: null }] });
  const app = await restart();
  expect(app.state().menu.products).toEqual([{ ...latte, NAME: "Unnamed", CUSTOMIZATIONS: [] }]);
  await Promise.all([app.saveNow("menu"), jest.advanceTimersByTimeAsync(10)]);
  expect((await restart()).state().menu).toEqual(app.state().menu);
});

test("sales of whose end an older version wasn't sure go into the journal, and are read once", async () => {
  const offline = {
    tickets: [],
    heldCards: [{ id: "pi_1", amount: 514, ticketID: 7, uniqueID: "tick_1" }, null],
    strayTickets: [{ UNIQUE_ID: "tick_2" }],
    sentSales: [{ UNIQUE_ID: "tick_1" }],
  };
  mockDevice.files.offline = JSON.stringify(offline);
  // `tick_1` stands in two of the lists and becomes one entry, both sent and with its card; the
  // `null` among the cards is passed over.
  const journal = [
    { uniqueID: "tick_1", ticketID: 7, isSent: true, cards: [{ id: "pi_1", amount: 514 }] },
    { uniqueID: "tick_2", isDropped: true },
  ];
  const app = await restart();
  expect(app.state().offline.journal).toEqual(journal);
  app.saveNow("offline");
  await jest.advanceTimersByTimeAsync(20);
  expect(JSON.parse(mockDevice.files.offline!)).toMatchObject({ journal });
  expect(mockDevice.files.offline).not.toContain("heldCards");
});

test("a slice's writes follow one another, and the latest state is on the device when `saveNow` resolves", async () => {
  const app = await restart();
  const saved: Promise<void>[] = [];
  for (const id of ["a", "b", "c"]) {
    app.dispatch("UPDATE_OFFLINE_TICKETS", [sale(id)]);
    saved.push(app.saveNow("offline"));
  }
  await jest.advanceTimersByTimeAsync(20);
  await Promise.all(saved);
  expect(JSON.parse(mockDevice.files.offline!).tickets).toEqual([sale("c")]);
  // Three calls, two writes: the first is under way when the others come, and these share the one
  // that follows, which stores "c".
  expect(mockWrites).toEqual(["offline", "offline"]);
});

test("a failed write is told once, keeps the last good copy and is tried again", async () => {
  const app = await restart();
  app.dispatch("UPDATE_OFFLINE_TICKETS", [sale("a")]);
  await jest.advanceTimersByTimeAsync(20);
  mockDevice.isFull = true;
  app.dispatch("UPDATE_OFFLINE_TICKETS", [sale("a"), sale("b")]);
  // The expectation is attached before the clock moves; a rejection that nobody handles yet would
  // fail the test.
  const saving = expect(app.saveNow("offline")).rejects.toThrow("No space left");
  // The first try fails at about 5 ms and the second some 10 s later, both within this time, yet
  // there is one alert. The third comes after about 20 s, in the 10,100 ms further down, and finds
  // room.
  await jest.advanceTimersByTimeAsync(15_000);
  await saving;
  expect(JSON.parse(mockDevice.files.offline!).tickets).toEqual([sale("a")]);
  expect(mockAlert).toHaveBeenCalledTimes(1);
  mockDevice.isFull = false;
  await jest.advanceTimersByTimeAsync(10_100);
  expect(JSON.parse(mockDevice.files.offline!).tickets).toHaveLength(2);
});

test("a menu of 2,000 products comes back, and is written again only when it changes", async () => {
  const product = Object.values(exampleProducts)[0]!;
  const products = Array.from({ length: 2000 }, (_, ID) => ({ ...product, ID, DESCRIPTION: "x".repeat(2000) }));
  let app = await restart();
  // An empty menu doesn't start the pause of 30 s, so the full one goes out after the usual 1000
  // ms.
  app.dispatch("UPDATE_MENU", { products: [] });
  await jest.advanceTimersByTimeAsync(1100);
  app.dispatch("UPDATE_MENU", { products }); // a new tablet's first: a crash must not lose it
  await jest.advanceTimersByTimeAsync(1100);
  app.dispatch("UPDATE_OFFLINE_TICKETS", [sale("a")]);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(mockWrites).toEqual(["menu", "menu", "offline"]);
  // By the clock, the last menu write now lies almost an hour ahead. Unless the pause were capped
  // at 30 s, the next write would wait that long; with the cap it falls within the 31 s.
  jest.setSystemTime(Date.now() - 3_600_000); // the tablet's clock was an hour ahead
  app.dispatch("UPDATE_MENU", { products: [...products] });
  await jest.advanceTimersByTimeAsync(31_000);
  expect(mockWrites).toHaveLength(4);
  app = await restart();
  expect(app.state().menu.products).toEqual(products);

  mockDevice.files.menu = JSON.stringify({ products: [product] }); // as earlier versions have saved it
  expect((await restart()).state().menu.products).toEqual([product]);
});

test("the queue of a location that the device leaves is kept until it comes back", async () => {
  const app = await restart();
  app.dispatch("UPDATE_OFFLINE_TICKETS", [sale("a")]);
  await jest.advanceTimersByTimeAsync(20);
  mockDevice.isFull = true;
  app.setAside(5, app.state().offline).catch(ignore);
  app.dispatch("RESET_STORE");
  await jest.advanceTimersByTimeAsync(100);
  expect(mockDevice.files.offline).toContain('"a"'); // without the copy the queue is not emptied
  mockDevice.isFull = false;
  await jest.advanceTimersByTimeAsync(10_100);
  expect(mockDevice.files.offline).not.toContain('"a"');

  const back = await restart();
  const merged = back.takeAside(5, (queue) => back.dispatch("UPDATE_OFFLINE_TICKETS", queue.tickets));
  await jest.advanceTimersByTimeAsync(20);
  await merged;
  expect(Object.keys(mockDevice.files).filter((name) => name.startsWith("queue"))).toEqual([]);
  expect((await restart()).state().offline.tickets).toEqual([sale("a")]);
  await back.takeAside(7, () => expect(true).toBe(false));
});

test("what the device leaves again while it takes the location's queue back is kept, too", async () => {
  const app = await restart();
  const leave = (name: string) => void app.setAside(5, { ...app.state().offline, tickets: [sale(name)] });
  leave("a");
  await jest.advanceTimersByTimeAsync(100);
  // Leaves the location from within the callback. Removing the copy that was just taken must not
  // carry off what has been set aside meanwhile.
  await finish(app.takeAside(5, () => leave("b")));
  expect(mockDevice.files["queue-5"]).toContain('"b"');
});

/** Lets the writes that it waits for end. */
async function finish<Result>(work: Promise<Result>): Promise<Result> {
  // Awaiting the work first would hang, since its writes end only as the clock moves. 100 ms are
  // room for 20 of them in a row.
  await jest.advanceTimersByTimeAsync(100);
  return work;
}
const start = async () => finish(finish(restart()));
/**
 * Loaded at the call, so after `start`: it must come from the same set of modules as the store.
 */
const session = (): typeof import("./actions/session/session") => require("./actions/session/session");
/**
 * Cuts at the first `"c"`, in the middle of the third sale, so that two whole ones are left before
 * it.
 */
const cutShort = (value: object) => JSON.stringify(value).replace(/"c".*/, "");
/**
 * The second id contains a quote, a brace and a bracket: whoever looks for the end of a sale by
 * these signs alone would cut it wrongly.
 */
const sales = ["a", 'b"}]', "c"].map(sale);

test("of a queue that is cut short, the whole sales come back, a copy stays, and the cashier is told once", async () => {
  const text = cutShort({ tickets: sales });
  mockDevice.files.offline = text;
  await start();
  expect((await start()).state().offline.tickets).toEqual(sales.slice(0, 2));
  expect(Object.values(mockDevice.files)).toContain(text);
  expect(mockAlert).toHaveBeenCalledTimes(1);
});

test("a queue that the device can't read for now isn't written over", async () => {
  mockDevice.files.offline = JSON.stringify({ tickets: [sale("a")] });
  mockUnreadable = "offline";
  // The file holds a sale that this start doesn't know of; writing "b" over it would destroy that
  // sale.
  (await start()).dispatch("UPDATE_OFFLINE_TICKETS", [sale("b")]);
  await jest.advanceTimersByTimeAsync(20);
  mockUnreadable = "";
  expect((await start()).state().offline.tickets).toEqual([sale("a"), sale("b")]);
  expect(Object.keys(mockDevice.files)).toEqual(["offline"]);
});

// The number is how many sales come back. It gives the alerts as well: 3 - 3 = 0 for a whole
// queue, 3 - 2 = 1 for the damaged one.
test.each([
  ["an intact queue", { offline: JSON.stringify({ location: 5, tickets: sales }) }, 3],
  ["the queue of an older version", { offline: JSON.stringify({ tickets: sales }) }, 3],
  ["a damaged queue that was laid aside", { "queue-5": cutShort([{ tickets: sales }]) }, 2],
])("with the sign-in unreadable, %s is there after the next set-up", async (_, files, count) => {
  mockDevice.files = { auth: "{", shop: "{", ...files };
  const { store, state } = await start();
  store.dispatch(session().resetStore());
  await finish(store.dispatch(session().bindDevice("device-token", 5)));
  expect(state().offline.tickets).toEqual(sales.slice(0, count));
  expect(mockAlert).toHaveBeenCalledTimes(3 - count);
});

test("a slip that is being printed when the app ends comes back as one that failed", async () => {
  const app = await restart();
  const again = { ID: 1, what: "#41", problem: "interrupted" };
  const first = { ID: 3, what: "#43" };
  app.dispatch("UPDATE_FAILED_PRINTS", [
    { ID: 1, what: "#41" },
    { ID: 2, what: "#42" },
  ]);
  app.dispatch("UPDATE_RUNNING_PRINTS", [again, first]);
  app.dispatch("UPDATE_CONNECTED", true);
  await jest.advanceTimersByTimeAsync(20);
  // Running slips are merged into the failed ones by `ID` when saved: 1 replaces its entry in
  // place, 3 goes to the end.
  const failedPrints = [again, { ID: 2, what: "#42" }, first];
  expect((await restart()).state().hardware).toMatchObject({ failedPrints, runningPrints: [], connected: false });
});
