/*
 * Starts one demo server for all tests, sends it requests as a device would, and looks at the
 * replies, at what a socket hears and at the records in its office. The tests share that office,
 * so what one of them stores is there for the next. That is why the last test puts the settings
 * back after each case, and why the refused requests come with bodies that must change nothing.
 */
import { io } from "socket.io-client";
import { exampleDevices, exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { Settings } from "@/records/settings";
import { offeredTips } from "../office/readerTips";
import { settingsOf } from "../office/settings";
import { exampleSecondLocation } from "../seed/accounts";
import { type Demo, startDemo } from "../server";

const { front, bar } = exampleDevices;
/**
 * A copy of the front register with ids of its own, at the second location. It exists, so a
 * refusal to make it a display's host can only come from where it belongs.
 */
const stranger = { ...front, ID: 99, UNIQUE_ID: "device_stranger", LOCATION_ID: exampleSecondLocation.ID };

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  // Put straight into the office, which exists only once the server has started.
  demo.office.devices.put(stranger);
});
afterAll(() => demo.close());

/**
 * Valid, with 100 percent and an amount of 0 right at the limits. The refused bodies above the
 * display cases each change a single list of it.
 */
const tips = { percentages: [10, 20, 100], fixed_amounts: [0, 50, 75], smart_tip_threshold: 500 };

test.each<[string, string, object]>([
  ["PATCH", "settings", { SETTINGS: { TIP_OPTIONS: ["15%"] } }],
  ["PATCH", "partner/settings/v2", { SETTINGS: { TIP_OPTIONS: ["15%"] } }],
  ["PATCH", "settings/device", { SETTINGS: ["1"] }],
  ["POST", "terminal/tip/settings", { ...tips, percentages: [10, 20, 101] }],
  ["POST", "terminal/tip/settings", { ...tips, fixed_amounts: [-1, 50, 75] }],
  ["POST", "terminal/tip/settings", { ...tips, percentages: [10, null, 30] }],
  ["POST", "register/dashboard", { NAME: " ", TYPE: 0, ICON: null }],
  ["PATCH", "register/dashboard/77", { NAME: "Late", TYPE: 0, ICON: null }],
  ["POST", "displays/", { DEVICE_ID: stranger.ID }],
])("%s %s refuses %j", async (method, path, body) => {
  // An error about the path or the server would also be a failure, but would prove nothing about
  // the handler's own check.
  expect(await demo.ask(method, path, body)).toMatchObject({
    success: false,
    error: expect.not.stringMatching(/PATH|SERVER/),
  });
});

// At 500 the percentages apply: 10, 20 and 100 percent of it are 50, 100 and 500. At 499 the fixed
// amounts are offered as they are.
test("a reader offers amounts below the threshold, and percentages from it on", async () => {
  await demo.ask("POST", "terminal/tip/settings", tips);
  const offered = (payment: number) => offeredTips(demo.office, front.ID, payment).map(({ amount }) => amount);
  expect([offered(499), offered(500)]).toEqual([
    [0, 50, 75],
    [50, 100, 500],
  ]);
});

test("a display hears its host of the moment, and nobody once it is switched off", async () => {
  const { data } = await demo.ask("POST", "displays/", { DEVICE_ID: null });
  // Keeps the ID apart for the path of the changes; the rest, UNIQUE_ID and SECRET_ID, is what the
  // display identifies itself with.
  const { ID, ...display } = { ID: data.ID, UNIQUE_ID: data.UNIQUE_ID, SECRET_ID: data.SECRET_ID };
  const socket = io(demo.url, { forceNew: true });
  const heard: string[] = [];
  socket.on("DISPLAY_STATE", ({ state }) => heard.push(state));
  const change = (DEVICE_ID: number, ENABLED: string) => demo.ask("PATCH", `displays/${ID}`, { DEVICE_ID, ENABLED });
  // Expects success each time, even from a device whose state the display must not hear: the
  // sender isn't told.
  const show = async (state: string, host: { ID: number }) => {
    const reply = await demo.ask(
      "POST",
      "displays/state",
      { state, payload: { checkout: null, ticket: null, cart: null } },
      demo.signedIn(host),
    );
    expect(reply).toMatchObject({ success: true });
  };
  try {
    expect(await demo.ask("POST", "displays/validate", display)).toMatchObject({ success: true });
    // Nothing confirms this message, so the test can't know when the display is connected. The
    // loop below therefore repeats "ready" until it arrives.
    socket.emit("display", display);
    await change(bar.ID, "1");
    while (heard.length === 0) await show("ready", bar);

    await change(front.ID, "1");
    await show("from the former host", bar);
    await change(front.ID, "0");
    await show("while it is off", front);
    expect(await demo.ask("POST", "displays/validate", display)).toMatchObject({ error: "DISPLAY_DISABLED" });
    await change(front.ID, "1");
    // Also a barrier: messages reach a socket in the order they were sent, so once "last" is
    // there, a wrong state sent earlier would be in the list too.
    while (!heard.includes("last")) await show("last", front);
    // Compared as sets, because the loops may have sent "ready" and "last" several times.
    expect(new Set(heard)).toEqual(new Set(["ready", "last"]));
  } finally {
    // Closes the connection even when an expectation fails.
    socket.close();
  }
});

// The two numbers stand for the product and the custom item, in that order, with 1 for a line that
// completed by itself.
test.each<[Settings, paid: boolean, completed: number[]]>([
  [{ AUTO_COMPLETE_REGISTER_ORDERS: "1" }, true, [1, 1]],
  [{ AUTO_COMPLETE_REGISTER_ORDERS: "1", AUTO_COMPLETE_KIOSK_ORDERS: "1" }, false, [0, 0]],
  [{ AUTO_COMPLETE_TAB_ORDERS: "1" }, false, [1, 1]],
  [{ AUTO_COMPLETE_TAB_ORDERS: "1", AUTO_COMPLETE_CUSTOM_PRODUCTS: "1" }, true, [0, 1]],
])(
  "with %j, of an order that is paid: %s, a product and a custom item complete by themselves: %j",
  async (keys, isPaid, completed) => {
    const before = settingsOf(demo.office, exampleLocation.ID);
    // This request replaces the whole map, so the former settings have to go along with the new
    // keys.
    await demo.ask("PATCH", "settings", { SETTINGS: { ...before, ...keys } });
    const line = exampleLine(exampleProducts.latte);
    const ITEMS = [line, { ...line, ID: line.ID + 1, TYPE: "CUSTOM_PRODUCT", OBJECT_ID: -1 }];
    // Covers both lines, which have the same TOTAL. Without it the order stays unpaid, and takes
    // the extra request below before its lines are looked at.
    const cash = { TYPE: "CASH", AMOUNT: 2 * line.TOTAL, AMOUNT_TIP: 0, CONTENT: 2 * line.TOTAL, ITEMS: [] };
    const { data } = await demo.ask("POST", "tickets", { NAME: "Ada", ITEMS, SOURCES: isPaid ? [cash] : [] });
    if (!isPaid) await demo.ask("POST", `tickets/${data.ID}`);
    // Put back before the expectation, so a failing case doesn't spoil the next one.
    await demo.ask("PATCH", "settings", { SETTINGS: before });
    const lines = demo.office.tickets.get(data.ID)!.ITEMS;
    // Both fields must be set: a line that somebody completed by hand wouldn't count.
    expect(lines.map(({ AUTO_COMPLETED, DATE_COMPLETED }) => Number(!!AUTO_COMPLETED && !!DATE_COMPLETED))).toEqual(
      completed,
    );
  },
);
