/*
 * Runs events of older-model orders, daily tabs and scanned products through a store and looks at
 * what comes out: state, webhook calls, sounds, prints and alerts. `setup` builds the store and
 * returns `hear`, which dispatches an event, and `state`, which reads afresh at each call.
 * Printing, sounds and alerts are mocked, and `fetch` is made to fail.
 */
import { printNetworkReceipt } from "@/devices/printing/print";
import { systemAlert } from "@/platform/alert";
import { playSoundFile } from "@/platform/sounds";
import { exampleDevices, exampleEmployees } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import type { LegacyOrder } from "@/records/legacyOrders";
import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { events } from "./events";

// It has to return a promise, since `printOrder` calls `.catch` on the result. `clearAllMocks`
// forgets the calls but keeps this implementation.
jest.mock("@/devices/printing/print", () => ({ printNetworkReceipt: jest.fn(async () => {}) }));
jest.mock("@/platform/sounds", () => ({ playSoundFile: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { latte, cookie } = exampleProducts;
const fetch = jest.spyOn(globalThis, "fetch");
beforeEach(() => {
  jest.clearAllMocks();
  // A failing receiver must not keep an order from being stored, so every test runs with one.
  fetch.mockRejectedValue(new TypeError("The receiver is down"));
});

/**
 * `shop` is merged field by field, so a test keeps the device and employee, while the rest of
 * `held` replaces whole slices such as `menu`. `name` is the screen in front, on which ringing
 * depends.
 */
function setup({ shop, ...held }: SavedState = {}, name = "Tickets") {
  setRunning({ store: null, contentContainer: { getCurrentRoute: () => ({ name }) } as never });
  const own = { device: exampleDevices.front, employee: exampleEmployees.manager };
  const store = setupStore({
    menu: { products: [latte, cookie], categories: exampleMenu.categories },
    shop: { ...own, ...shop },
    ...held,
  });
  const hear = (event: keyof typeof events, payload: unknown) =>
    store.dispatch(events[event](payload as never) as never);
  return { hear, state: store.getState };
}

/**
 * The line's two ids differ, so a lookup by the wrong one shows: an order's line goes by 5, a
 * daily tab's by 6.
 */
const order = (more: object = {}) =>
  ({
    ID: 1,
    NAME: "",
    PLATFORM: 1,
    ITEMS: [{ ID: 5, ITEM_ID: 6, PRODUCT_ID: latte.ID }],
    ...more,
  }) as unknown as LegacyOrder;

test("the webhook hears of each order once and of its progress, and gets no credential", () => {
  const { hear, state } = setup({
    auth: { token: "secret" },
    shop: { deviceSettings: { LOCAL_WEBHOOK_URL: "http://shop" } },
  });
  hear("checkout", order());
  hear("checkout", order({ NAME: "Ada" }));
  for (const event of ["ORDER_PREPARED", "ORDER_DEPREPARED", "ORDER_VOIDED", "TAB_FULFILLED"] as const)
    hear(event, "1");
  // Four calls: the second `checkout` finds order 1 held and only updates it, and
  // `ORDER_DEPREPARED` isn't reported. The empty name went out as null, and the ids as the text
  // they came in.
  expect(fetch.mock.calls.map(([, init]) => JSON.parse(String(init?.body)))).toEqual([
    { KEY: "CHECKOUT", VALUE: order({ NAME: null }) },
    ...["ORDER_PREPARED", "ORDER_VOIDED", "TAB_FULFILLED"].map((KEY) => ({ KEY, VALUE: "1" })),
  ]);
  expect(JSON.stringify(fetch.mock.calls)).not.toContain("secret");
  expect(state().tickets.orders).toMatchObject([{ NAME: "Ada", VOIDED: 1 }]);

  setup({ shop: { deviceSettings: { LOCAL_WEBHOOK_URL: "   " } } }).hear("checkout", order());
  // Still the four from above: a blank URL sends nothing.
  expect(fetch).toHaveBeenCalledTimes(4);
});

// Platform 3 rings without any setting, platform 1 only with `CHECKOUT_SOUND` and an item in the
// chosen categories. `FROM_TAB` holds back the print unless `NEEDS_PRINT` is set, and `TAB_ID`
// ends in a tally before either.
test.each<[order: object, settings: object, screen: string, rings: boolean, prints: boolean]>([
  [{ PLATFORM: 3 }, {}, "Tickets", true, true],
  [{ PLATFORM: 3 }, {}, "Register", false, true],
  [{}, {}, "Tickets", false, true],
  [{ FROM_TAB: 1 }, { CHECKOUT_SOUND: "1" }, "Tickets", true, false],
  [{ FROM_TAB: 1, NEEDS_PRINT: 1 }, { CHECKOUT_SOUND: "1", TICKET_CATEGORIES: "[5]" }, "Tickets", false, true],
  [{ PLATFORM: 3, TAB_ID: 9 }, {}, "Tickets", false, false],
])("a new order %j, with %j on %s: rings %s, prints %s", (fields, deviceSettings, screen, rings, prints) => {
  setup({ shop: { deviceSettings: { ...deviceSettings } } }, screen).hear("checkout", order(fields));
  expect([playSoundFile, printNetworkReceipt].map((call) => jest.mocked(call).mock.calls.length > 0)).toEqual([
    rings,
    prints,
  ]);
});

test("a payment joins its tab, a line is found by its kind's own id, and an update leaves a tab its name", () => {
  const held = { orders: [order()], dailyTabs: [order({ NAME: "Ada" })], tabs: [order({ ID: 9 })] };
  const { hear, state } = setup({ tickets: held });
  hear("checkout", order({ ID: 2, TAB_ID: 9 }));
  hear("ITEM_STARTED", { ID: "6", ORDER: "1", TYPE: "TAB" });
  hear("ITEM_FULFILLED", { ID: 6, ORDER: 1 });
  // The same array, so neither event touched the orders: the payment became a tally of tab 9, and
  // no order line has the `ID` 6.
  expect(state().tickets.orders).toBe(held.orders);
  expect(state().tickets.tabs[0]!.TALLIES).toMatchObject([{ ID: 2, PAYOFF_ID: null }]);
  expect(state().tickets.dailyTabs[0]!.ITEMS[0]!.DATE_STARTED).toBeGreaterThan(0);
  hear("DAILY_TAB_UPDATE", order({ NAME: "Ben", TICKET_NUMBER: 7 }));
  expect(state().tickets.dailyTabs).toMatchObject([{ NAME: "Ada", TICKET_NUMBER: 7 }]);
});

// The device here has the id 1, so naming 2 leaves the cart alone without an alert. In the last
// row the menu holds only the latte while the cookie is scanned.
test.each<[what: string, held: SavedState, named: number, product: object, lines: number, alerts: number]>([
  ["lands in the named register's cart", {}, 1, cookie, 1, 0],
  ["lands in no other", {}, 2, cookie, 0, 0],
  ["waits while a card is charged", { checkout: { step: "CARD" } }, 1, cookie, 0, 1],
  ["isn't sold without its price", {}, 1, { ...cookie, VARIABLE: 1 }, 0, 1],
  ["may be unknown", {}, 1, latte, 0, 1],
])("a product scanned elsewhere %s", (_, held, named, product, lines, alerts) => {
  const shop = { settings: { BARCODE_SCAN_DEVICE: String(named) } };
  const { hear, state } = setup({ ...held, shop, menu: { products: [product as typeof cookie] } }, "Register");
  hear("SCAN_PRODUCT", { ID: String(cookie.ID) });
  expect([state().cart.items.length, jest.mocked(systemAlert).mock.calls.length]).toEqual([lines, alerts]);
});
