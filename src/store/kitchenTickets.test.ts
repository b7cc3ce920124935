import { DAY, MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleMenu, exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { DeviceSettings } from "@/records/settings";
import type { Delivery, LineItem, TicketRecord } from "@/records/tickets";
import { makeKitchen } from "./kitchenTickets";

const NOW = Date.UTC(2026, 4, 4, 12);
const { latte, croissant, turkeyClub } = exampleProducts;
const { categories, orderTypes } = exampleMenu;
const shop = {
  products: [latte, croissant, turkeyClub],
  categories,
  orderTypes,
  devices: Object.values(exampleDevices),
};

const line = (product = latte, more: Partial<LineItem> = {}) => exampleLine(product, more);
const started = { DATE_STARTED: NOW - MINUTE };
const done = { DATE_COMPLETED: NOW - MINUTE };
const courier = (minutes: number | null) =>
  ({ DRIVE: { DATE_PICKUP_ESTIMATED: minutes === null ? null : NOW + minutes * MINUTE } }) as Delivery;

/** Where each ticket stands, with the lines that are shown of it. */
function look(tickets: Partial<TicketRecord>[], settings: DeviceSettings = {}) {
  const records = tickets.map((ticket) => exampleTicket({ DATE_SENT: NOW - 5 * MINUTE, ...ticket }));
  const { received, inProgress, scheduled } = makeKitchen(settings, shop).sort(records, NOW);
  const name = (ticket: TicketRecord) => ticket.NAME;
  const lines = (cards: typeof received) =>
    cards.map((card) => `${card.NAME}: ${card.FILTERED_ITEMS.map(({ NAME }) => NAME).join(", ")}`);
  return { received: lines(received), inProgress: lines(inProgress), scheduled: scheduled.map(name) };
}

const expo = { TICKET_EXPO_SCREEN: "1" };
const { bar } = exampleDevices;
const GONE = { TICKET_TYPES: "[999]", TICKET_DEVICES: '["999"]', TICKET_CATEGORIES: "[999,998]" };

test.each<[what: string, ticket: Partial<TicketRecord>, settings: DeviceSettings, place: string | null]>([
  ["untouched", {}, {}, "received"],
  ["saved, not sent", { DATE_SENT: null }, {}, null],
  ["completed", { DATE_COMPLETED: NOW }, {}, null],
  ["one line begun", { ITEMS: [line(latte, started), line()] }, {}, "inProgress"],
  ["one line done, though nobody began the ticket", { ITEMS: [line(latte, done), line()] }, {}, "inProgress"],
  [
    "all that this screen shows is done",
    { ITEMS: [line(latte, done), line(croissant)] },
    { TICKET_CATEGORIES: "[1]" },
    null,
  ],
  ["expo: one line done, though nobody began the ticket", { ITEMS: [line(latte, done), line()] }, expo, "inProgress"],
  ["expo: begun elsewhere", { DATE_STARTED: NOW }, expo, "inProgress"],
  ["expo: all lines done", { DATE_STARTED: NOW, ITEMS: [line(latte, done)] }, expo, "inProgress"],
  ["expo: closed, and all lines done", { DATE_CLOSED: NOW, ITEMS: [line(latte, done)] }, expo, null],
  ["expo: closed before this screen's lines were begun", { DATE_CLOSED: NOW }, expo, "inProgress"],
  ["expo: closed with a line to make", { DATE_CLOSED: NOW, ITEMS: [line(latte, done), line()] }, expo, "inProgress"],

  ["only done by itself", { ITEMS: [line(latte, { AUTO_COMPLETED: 1 })] }, {}, null],
  ["only a fee", { ITEMS: [line(latte, { TYPE: "FEE" })] }, {}, null],
  ["from another register", {}, { TICKET_DEVICES: `[${bar.ID}]` }, null],
  ["from outside, with a device filter", { DEVICE_ID: null }, { TICKET_DEVICES: `[${bar.ID}]` }, "received"],
  [
    "from outside, on no platform of this screen",
    { DEVICE_ID: null, PLATFORM: "WEB" },
    { TICKET_PLATFORMS: '["POS"]' },
    null,
  ],
  ["of another order type", {}, { TICKET_TYPES: `[${exampleOrderTypes.toGo.ID}]` }, null],
  ["with filters that name only what is gone", {}, GONE, "received"],
  ["with a filter that was saved as text", {}, { TICKET_TYPES: `["${exampleOrderTypes.toGo.ID}"]` }, null],
  [
    "with filters nobody can read",
    {},
    { TICKET_TYPES: "{", TICKET_DEVICES: "null", TICKET_CATEGORIES: "7" },
    "received",
  ],

  ["due in two hours", { DATE_SCHEDULED: NOW + 120 * MINUTE }, { SCHEDULED_VIEW: "60" }, "scheduled"],
  ["due in an hour", { DATE_SCHEDULED: NOW + 60 * MINUTE }, { SCHEDULED_VIEW: "60" }, "received"],
  [
    "begun early",
    { DATE_SCHEDULED: NOW + 120 * MINUTE, ...started, ITEMS: [line(latte, started)] },
    { SCHEDULED_VIEW: "60" },
    "inProgress",
  ],
  ["its courier comes later", { DATE_SCHEDULED: NOW, DELIVERY: courier(90) }, { SCHEDULED_VIEW: "60" }, "scheduled"],
  [
    "its courier's time isn't known",
    { DATE_SCHEDULED: NOW, DELIVERY: courier(null) },
    { SCHEDULED_VIEW: "60" },
    "received",
  ],
  ["due, and never sent", { DATE_SENT: null, DATE_SCHEDULED: NOW - MINUTE }, {}, "scheduled"],
  ["due, never sent, and done all the same", { DATE_SENT: null, DATE_SCHEDULED: NOW, ...done }, {}, null],
  ["due tomorrow, on a screen without a limit", { DATE_SCHEDULED: NOW + 1500 * MINUTE }, {}, "received"],
])("%s", (_, ticket, settings, place) => {
  const { received, inProgress, scheduled } = look([{ NAME: "it", ...ticket }], settings);
  const found = Object.entries({ received, inProgress, scheduled }).filter(([, tickets]) => tickets.length);
  expect(found.map(([name]) => name)).toEqual(place ? [place] : []);
});

test("yesterday's order that nobody has sent is off the list at opening time, and this morning's isn't", () => {
  const at = (day: number, hour: number) => new Date(2026, 4, day, hour, 45).getTime();
  const tickets = [at(3, 17), at(4, 4)].map((DATE_SCHEDULED) => exampleTicket({ DATE_SENT: null, DATE_SCHEDULED }));
  expect(makeKitchen({}, shop).sort(tickets, at(4, 5)).scheduled).toEqual([tickets[1]]);
});

test.each<[filter: string, settings: DeviceSettings, shown: string]>([
  ["none", {}, "Latte, Butter Croissant, Turkey Club, Candles, New"],
  [
    "a category; custom items and what isn't on this menu yet pass it",
    { TICKET_CATEGORIES: "[1]" },
    "Latte, Candles, New",
  ],
  [
    "a category and a product",
    { TICKET_CATEGORIES: "[1]", TICKET_PRODUCTS: `[${turkeyClub.ID}]` },
    "Latte, Turkey Club, Candles, New",
  ],
  [
    "only a product, which widens nothing",
    { TICKET_PRODUCTS: `[${turkeyClub.ID}]` },
    "Latte, Butter Croissant, Turkey Club, Candles, New",
  ],
  ["no custom items", { HIDE_CUSTOM_ITEMS: "1" }, "Latte, Butter Croissant, Turkey Club, New"],
])("shows the lines of a filter: %s", (_, settings, shown) => {
  const custom = line(latte, { NAME: "Candles", TYPE: "CUSTOM_PRODUCT", OBJECT_ID: null });
  const unknown = line({ ...latte, ID: 77_777, NAME: "New" });
  const ITEMS = [line(), line(croissant), line(turkeyClub), custom, unknown];
  expect(look([{ NAME: "it", ITEMS }], settings).received).toEqual([`it: ${shown}`]);
});

test("each send of a table has a card of its own", () => {
  const batch = (ID: number, more = {}) => ({ ID, DATE_CREATED: NOW, ...more });
  const ticket = {
    NAME: "Window 2",
    TICKET_TYPE_TYPE: "TABLE",
    BATCHES: [batch(1, { DATE_SENT: NOW }), batch(2), batch(3, { DATE_SENT: null })],
    ITEMS: [
      line(latte, { BATCH_ID: 1, ...started }),
      line(croissant, { BATCH_ID: 2 }),
      line(turkeyClub, { BATCH_ID: 3 }),
    ],
  };
  const { received, inProgress } = look([ticket]);
  expect([received, inProgress]).toEqual([["Window 2: Butter Croissant"], ["Window 2: Latte"]]);
});

test("what is being rung up on this device isn't the kitchen's yet", () => {
  const savedItems = [line()];
  expect(look([{ NAME: "it", ITEMS: [...savedItems, line(croissant)], savedItems }]).received).toEqual(["it: Latte"]);
});

test("one ticket that comes without lines doesn't end the kitchen", () => {
  const tickets = [{ ...exampleTicket(), ITEMS: null as never }, exampleTicket()];
  expect(makeKitchen({}, shop).sort(tickets, NOW).received).toHaveLength(1);
});

test("the most urgent come first", () => {
  const settings = { SCHEDULED_VIEW: "30" };
  const { received, inProgress } = look(
    [
      { NAME: "sent 5 minutes ago" },
      { NAME: "joined 10 minutes ago", DATE_SCHEDULED: NOW + 20 * MINUTE },
      { NAME: "courier in 5 minutes", DELIVERY: courier(5) },
      { NAME: "begun 1 minute ago", ITEMS: [line(latte, started)] },
      { NAME: "done 3 minutes ago", ITEMS: [line(), line(latte, { DATE_COMPLETED: NOW - 3 * MINUTE, ...started })] },
    ],
    settings,
  );
  const names = (cards: string[]) => cards.map((card) => card.split(":")[0]);
  expect(names(received)).toEqual(["joined 10 minutes ago", "sent 5 minutes ago", "courier in 5 minutes"]);
  expect(names(inProgress)).toEqual(["done 3 minutes ago", "begun 1 minute ago"]);
});

test("an event changes only the card and the column that it is about", () => {
  const kitchen = makeKitchen({}, shop);
  const tickets = [exampleTicket(), exampleTicket(), exampleTicket({ ITEMS: [line(latte, started)] })];
  const before = kitchen.sort(tickets, NOW);
  const after = kitchen.sort([{ ...tickets[0]!, NAME: "Ada" }, ...tickets.slice(1)], NOW + 15_000);
  expect(after.received).not.toBe(before.received);
  expect(after.received[1]).toBe(before.received[1]);
  expect(after.inProgress).toBe(before.inProgress);
});

test("completing all leaves out what is scheduled for later or for just now", () => {
  const tickets = [null, -11, -5, 120].map((minutes) =>
    exampleTicket({ NAME: String(minutes), DATE_SCHEDULED: minutes && NOW + minutes * MINUTE }),
  );
  expect(
    makeKitchen({}, shop)
      .allToComplete(tickets, NOW)
      .map(({ NAME }) => NAME),
  ).toEqual(["null", "-11"]);
});

test("the expo screen hands out each round once, also after it had closed the ticket", () => {
  const batch = (ID: number, minutes: number) => ({ ID, DATE_CREATED: NOW - minutes * MINUTE });
  const ticket = {
    NAME: "it",
    DATE_CLOSED: NOW - 5 * MINUTE,
    BATCHES: [batch(1, 9), batch(2, 2)],
    ITEMS: [line(latte, { ...done, BATCH_ID: 1 }), line(croissant, { ...done, BATCH_ID: 2 })],
  };
  const cases: [more: Partial<TicketRecord>, settings: DeviceSettings, shown: string[]][] = [
    [{}, expo, ["it: Butter Croissant"]],
    [{ TICKET_TYPE_TYPE: "TABLE" }, expo, ["it: Butter Croissant"]],
    [{}, { ...expo, TICKET_CATEGORIES: "[1]" }, []], // it has nothing of the second round
    [{ DATE_CLOSED: NOW }, expo, []],
    [{ ITEMS: [line(croissant, { DATE_COMPLETED: NOW - 6 * MINUTE, BATCH_ID: 2 })] }, expo, []], // sent afterwards
    [{ ITEMS: [...ticket.ITEMS, line(turkeyClub, done)] }, expo, ["it: Butter Croissant, Turkey Club"]], // not yet sent
    [{ ITEMS: [line(turkeyClub, { ...done, BATCH_ID: null })] }, expo, ["it: Turkey Club"]],
    [{ ITEMS: [line(turkeyClub, done)] }, expo, []], // nobody says when it was sent
  ];
  for (const [more, settings, shown] of cases) {
    expect(look([{ ...ticket, ...more }], settings).inProgress).toEqual(shown);
  }
  const table = exampleTicket({ ...ticket, TICKET_TYPE_TYPE: "TABLE", DATE_CLOSED: null });
  const { inProgress } = makeKitchen(expo, shop).sort([table], NOW);
  expect(inProgress.map(({ linesElsewhere }) => linesElsewhere)).toEqual([1, 1]);
});

test("lists what this screen has done lately", () => {
  const at = (minutes: number) => ({ DATE_COMPLETED: NOW - minutes * MINUTE });
  const DATE_SENT = NOW - 10 * MINUTE;
  const tickets = [
    exampleTicket({ NAME: "early", DATE_SENT, ITEMS: [line(latte, at(9))], DATE_CLOSED: NOW - MINUTE }),
    exampleTicket({
      NAME: "late",
      DATE_SENT,
      ITEMS: [line(latte, at(9)), line(latte, at(2))],
      DATE_CLOSED: NOW - 2 * MINUTE,
    }),
    exampleTicket({ NAME: "half", ITEMS: [line(latte, at(1)), line()] }),
    exampleTicket({ NAME: "others still make a part", ITEMS: [line(latte, at(5)), line(croissant)] }),
    exampleTicket({ NAME: "not ours", ITEMS: [line(croissant, at(1))], DEVICE_ID: exampleDevices.bar.ID }),
  ];
  const list = (settings: DeviceSettings) =>
    makeKitchen({ TICKET_CATEGORIES: "[1]", ...settings }, shop)
      .listCompleted(tickets)
      .map(({ NAME }) => NAME);
  expect(list({})).toEqual(["late", "others still make a part", "early"]);
  expect(list(expo)).toEqual(["early", "late"]);
});

test("the quick screen has one card for a table, and only a ticket's own time holds it back", () => {
  const later = { DATE_SCHEDULED: NOW + 21 * MINUTE };
  const BATCHES = [1, 2].map((ID) => ({ ID, DATE_CREATED: NOW, DATE_SENT: NOW }));
  const rounds = [line(latte, { BATCH_ID: 1 }), line(croissant, { BATCH_ID: 2 })];
  const voided = exampleTicket({ ...later, NAME: "voided" });
  const tickets = [
    exampleTicket({ NAME: "table", DATE_SENT: NOW - MINUTE, TICKET_TYPE_TYPE: "TABLE", BATCHES, ITEMS: rounds }),
    exampleTicket({ NAME: "courier is late", DATE_SCHEDULED: NOW + 20 * MINUTE, DELIVERY: courier(60) }),
    exampleTicket({ NAME: "due", DATE_SCHEDULED: NOW + 10 * MINUTE }),
    exampleTicket({ NAME: "due, never sent", DATE_SCHEDULED: NOW, DATE_SENT: null }),
    exampleTicket({ NAME: "due yesterday, never sent", DATE_SCHEDULED: NOW - DAY, DATE_SENT: null }),
    exampleTicket({ ...later, NAME: "later" }),
    { ...voided, PAYMENT_INTENT: { ...voided.PAYMENT_INTENT, DATE_VOIDED: NOW } },
  ];
  const { sentTickets, scheduledTickets } = makeKitchen({ SCHEDULED_VIEW: "20" }, shop).sortQuick(tickets, NOW);
  expect(sentTickets.map(({ NAME, FILTERED_ITEMS }) => [NAME, FILTERED_ITEMS.length])).toEqual([
    ["due", 1],
    ["table", 2],
    ["courier is late", 1],
  ]);
  expect(scheduledTickets.map(({ NAME }) => NAME)).toEqual(["due, never sent", "later"]);
});

test("a saved order is due as soon as it would join the columns if somebody had sent it", () => {
  const { isOverdue } = makeKitchen({ SCHEDULED_VIEW: "20" }, shop);
  const ticket = (minutes: number, more: Partial<TicketRecord> = {}) =>
    exampleTicket({ DATE_SENT: null, DATE_SCHEDULED: NOW + minutes * MINUTE, ...more });
  const orders = [ticket(20), ticket(21), ticket(20, { DATE_SENT: NOW }), ticket(0, { DELIVERY: courier(30) })];
  expect(orders.map((order) => isOverdue(order, NOW))).toEqual([true, false, false, false]);
});
