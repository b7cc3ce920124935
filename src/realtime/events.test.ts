import { configureStore } from "@reduxjs/toolkit";
import { noteOfficeTime } from "@/backoffice/officeTime";
import { request } from "@/backoffice/request";
import { fetchTicket } from "@/backoffice/tickets";
import { printNetworkReceipt } from "@/devices/printing/print";
import { systemAlert } from "@/platform/alert";
import { playSoundFile } from "@/platform/sounds";
import { exampleDevices } from "@/records/examples";
import { exampleRun } from "@/records/examples/checklists";
import { exampleMenu, exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket, exampleTicket } from "@/records/examples/tickets";
import type { DeviceSettings } from "@/records/settings";
import type { Delivery, LineItem, PaymentAction, TicketRecord } from "@/records/tickets";
import { setRunning } from "@/running";
import { type RootState, reducer } from "@/store/reducer";
import { updateTicketData } from "@/store/slices/tickets";
import { asyncTimeout } from "@/values/wait";
import { events } from "./events";
import { markWhole } from "./kitchenSends";
import { announceMissed, dismissLate, printLate, selectWanted } from "./missedSends";

jest.mock("@/backoffice/request", () => ({ request: jest.fn(async () => null) }));
jest.mock("@/backoffice/tickets", () => ({ ...jest.requireActual("@/backoffice/tickets"), fetchTicket: jest.fn() }));
jest.mock("@/devices/printing/print", () => ({
  printNetworkReceipt: jest.fn(async () => {}),
  isPrintedHere: ({ PLATFORM }: TicketRecord) => PLATFORM !== "WEB",
}));
jest.mock("@/platform/sounds", () => ({ playSoundFile: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const NOW = 1_800_000_000_000;
beforeEach(() => {
  jest.useFakeTimers({ now: NOW });
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

type Part<State> = { [Key in keyof State]?: State[Key] extends unknown[] ? object[] : Partial<State[Key]> | null };
type Held = { [Slice in keyof RootState]?: Part<RootState[Slice]> };

/** A device that holds these records, and hears what the back office says. */
function setup(held: Held = {}) {
  const initial = reducer(undefined, { type: "start" });
  const preloadedState = { ...initial };
  for (const [slice, fields] of Object.entries(held)) {
    Object.assign(preloadedState, { [slice]: { ...initial[slice as keyof RootState], ...fields } });
  }
  const store = configureStore({
    reducer: reducer as (state: RootState | undefined) => RootState,
    preloadedState,
    middleware: (usual) => usual({ immutableCheck: false, serializableCheck: false }),
  });
  const hear = (name: keyof typeof events, payload?: unknown) =>
    store.dispatch(events[name](payload as never) as never);
  return { ...store, hear, tickets: () => store.getState().tickets.data };
}

describe("tickets", () => {
  const lines = [exampleLine(exampleProducts.latte), exampleLine(exampleProducts.cookie)];
  const ticket = exampleTicket({ ITEMS: lines });
  const { ID, UNIQUE_ID, PAYMENT_INTENT_ID } = ticket;
  const [first, second] = ticket.ITEMS as [(typeof lines)[0], (typeof lines)[0]];
  const other = exampleTicket();
  const line = { ...first, NAME: "Decaf Latte" };
  const renamed = { ...ticket, NAME: "Ada" };

  const changes: [event: keyof typeof events, payload: unknown, becomes: object | null][] = [
    ["TICKET_BATCH_SENT", renamed, { NAME: "Ada" }],
    ["TICKET_CAPTURED", renamed, { NAME: "Ada" }],
    ["TICKET_UPDATE", { ...renamed, ITEMS: [second, first] }, { NAME: "Ada", ITEMS: [first, second] }],
    ["TICKET_SOFT_UPDATE", renamed, { NAME: "Ada" }],
    ["TICKET_SENT", renamed, { NAME: "Ada" }],
    ["TICKET_PROCESSED", { UNIQUE_ID, STATUS: "PROCESSED" }, { STATUS: "PROCESSED", ITEMS: [first, second] }],
    ["TICKET_STARTED", { TICKET: UNIQUE_ID }, { DATE_STARTED: NOW }],
    ["TICKET_CLOSED", { TICKET: ID }, { DATE_CLOSED: NOW }],
    ["TICKET_VIEWED", ID, { DATE_VIEWED: NOW }],
    ["TICKETS_COMPLETED", { TICKETS: [String(ID)] }, { DATE_COMPLETED: NOW }],
    ["TICKETS_CLOSED", { TICKETS: [ID] }, { DATE_CLOSED: NOW }],
    ["TICKET_COMPLETED", { TICKET: UNIQUE_ID }, { DATE_COMPLETED: null }], // unpaid: it stays
    ["PAYMENT_INTENT_UPDATE", { ID: PAYMENT_INTENT_ID, TOTAL: 5 }, { PAYMENT_INTENT: { TOTAL: 5 } }],
    ["UPDATE_TICKET_TAX", { TICKET: UNIQUE_ID, TAX_STATUS: 0 }, { PAYMENT_INTENT: { TAX_STATUS: 0 } }],
    ["DELETE_TICKET", UNIQUE_ID, null],
    ["LINE_ITEM_INSERT", { ...line, ID: 5, SEQ: 0 }, { ITEMS: [{ ID: 5 }, first, second] }],
    ["LINE_ITEM_UPDATE", line, { ITEMS: [line, second] }],
    ["LINE_ITEM_REMOVE", first, { ITEMS: [second] }],
    ["LINE_ITEMS_STARTED", { TICKET: UNIQUE_ID, ITEMS: [first.ID] }, { ITEMS: [{ DATE_STARTED: NOW }, second] }],
    ["LINE_ITEMS_COMPLETED", { TICKET: UNIQUE_ID, ITEMS: [second.ID] }, { ITEMS: [first, { DATE_COMPLETED: NOW }] }],
    ["LINE_ITEMS_RESET", { TICKET: UNIQUE_ID, ITEMS: [second.ID] }, { ITEMS: [first, { DATE_STARTED: null }] }],
    [
      "ALL_LINE_ITEMS_COMPLETED",
      { ITEMS: [{ TICKET_ID: String(ID), ID: first.ID }] },
      { ITEMS: [{ DATE_COMPLETED: NOW }, second] },
    ],
    [
      "CLAIMED_ITEMS",
      { TICKET_ID: UNIQUE_ID, ITEMS: [first.ID], DEVICE_ID: 3 },
      { ITEMS: [{ PREP_DEVICE_ID: 3 }, second] },
    ],
  ];
  test.each(changes)("%s changes its ticket and no other", (event, payload, becomes) => {
    const device = setup({ tickets: { data: [ticket, other] } });
    device.hear(event, payload);
    expect(device.tickets()).toHaveLength(becomes ? 2 : 1);
    if (becomes) expect(device.tickets()[0]).toMatchObject(becomes);
    expect(device.tickets().at(-1)).toBe(other); // the same object: nothing redraws it

    const empty = setup({ tickets: { data: [other] } });
    empty.hear(event, payload);
    const joins = ["TICKET_UPDATE", "TICKET_SOFT_UPDATE", "TICKET_SENT"].includes(event);
    expect(empty.tickets()).toHaveLength(joins ? 2 : 1);
  });

  test("a line that is begun bears the back office's time, on a tablet whose clock is an hour ahead", () => {
    noteOfficeTime(new Date(NOW - 3_600_000).toUTCString(), NOW);
    const device = setup({ tickets: { data: [ticket] } });
    device.hear("LINE_ITEMS_STARTED", { TICKET: UNIQUE_ID, ITEMS: [first.ID] });
    noteOfficeTime(new Date(NOW).toUTCString(), NOW);
    expect(device.tickets()[0]!.ITEMS[0]!.DATE_STARTED).toBe(NOW - 3_600_000);
  });

  test("TICKET_COMPLETED ends a ticket that is paid, unless it has to be delivered or captured", () => {
    const paid = examplePaidTicket();
    const delivery = examplePaidTicket({ DELIVERY: { ID: 1 } as Delivery });
    const tab = { ...examplePaidTicket(), PAYMENT_INTENT: { ...paid.PAYMENT_INTENT, DATE_CAPTURED: null } };
    const device = setup({ tickets: { data: [paid, delivery, tab] } });
    for (const { UNIQUE_ID: TICKET } of [paid, delivery, tab]) device.hear("TICKET_COMPLETED", { TICKET });
    expect(device.tickets()).toEqual([delivery, tab]);
  });

  test("lines that are being rung up here outlive a ticket that arrives", () => {
    const typed = { ...ticket, ITEMS: [...ticket.ITEMS, exampleLine()], savedItems: ticket.ITEMS };
    const device = setup({ tickets: { data: [typed] } });
    for (const event of ["TICKET_UPDATE", "TICKET_CAPTURED", "TICKET_SENT"] as const) device.hear(event, ticket);
    expect(device.tickets()[0]!.ITEMS).toHaveLength(3);
    jest.runAllTimers();
    expect(printNetworkReceipt).toHaveBeenCalledTimes(1);
    expect(jest.mocked(printNetworkReceipt).mock.calls[0]![1]!.ITEMS).toHaveLength(2); // not the kitchen's yet
  });

  test("an item that was sent from here shows once when it comes back alone, under its number there", () => {
    const sent = exampleLine(exampleProducts.bagel);
    const typed = { ...ticket, ITEMS: [...ticket.ITEMS, sent], savedItems: ticket.ITEMS };
    const device = setup({ tickets: { data: [typed] } });
    device.hear("LINE_ITEM_INSERT", { ...sent, ID: 2_000_099, TICKET_ID: ID });
    expect(device.tickets()[0]!.ITEMS.map(({ NAME }) => NAME)).toEqual([...lines, sent].map(({ NAME }) => NAME));
  });

  test("a payment that is told with what has changed alone leaves the rest of its ticket", () => {
    const device = setup({ tickets: { data: [ticket] } });
    device.hear("TICKET_PROCESSED", { UNIQUE_ID, STATUS: "PROCESSED" });
    expect(device.tickets()).toEqual([{ ...ticket, STATUS: "PROCESSED" }]);
  });

  test("a ticket that is told without its lines keeps them", () => {
    const device = setup({ tickets: { data: [ticket] } });
    device.hear("TICKET_UPDATE", { ...renamed, ITEMS: undefined });
    expect(device.tickets()).toEqual([renamed]);
  });

  test("the tax switch of a cart follows the order type that another register gives its ticket", () => {
    const device = setup({ tickets: { data: [ticket] }, cart: { ticket: UNIQUE_ID }, menu: exampleMenu });
    device.hear("TICKET_UPDATE", { ...ticket, TICKET_TYPE_ID: exampleOrderTypes.wholesale.ID });
    expect(device.getState().cart.tax).toBe(false);
    device.hear("TICKET_SOFT_UPDATE", ticket);
    expect(device.getState().cart.tax).toBe(true);
  });

  test.each(["Register", "Checkout"])("a ticket paid elsewhere leaves the cart, on the %s screen", (name) => {
    const getCurrentRoute = () => ({ name, key: name });
    setRunning({ contentContainer: { getCurrentRoute } as never });
    const device = setup({
      tickets: { data: [ticket, other] },
      cart: { ticket: UNIQUE_ID, items: ticket.ITEMS, discounts: [{}], tax: false, tab: 4 },
      ticket: { name: "Ada", phone: "14155550134" },
    });
    device.hear("TICKET_PROCESSED", other);
    expect(device.getState().cart.items).toHaveLength(2);
    device.hear("TICKET_PROCESSED", ticket);
    expect(device.getState()).toMatchObject({
      cart: { ticket: null, items: [], discounts: [], tax: true, tab: null },
      ticket: { name: null, phone: null },
    });
    const alerts = name === "Checkout" ? [] : [["Ticket Processed on Another Device"]];
    expect(jest.mocked(systemAlert).mock.calls).toEqual(alerts);
  });
});

test("what was added to a ticket and not saved is still to pay when another register has charged it", () => {
  const [latte, cookie] = [exampleLine(exampleProducts.latte), exampleLine(exampleProducts.cookie)];
  const bagel = exampleLine(exampleProducts.bagel); // taken off here
  const saved = exampleTicket({ ITEMS: [cookie, bagel] });
  setRunning({ contentContainer: null });
  const ITEMS = [{ ...cookie, QUANTITY: 3 }, latte];
  const device = setup({
    tickets: { data: [{ ...saved, ITEMS, savedItems: saved.ITEMS }] },
    cart: { ticket: saved.UNIQUE_ID, items: ITEMS },
  });
  device.hear("TICKET_PROCESSED", { ...saved, ITEMS: saved.ITEMS.map((line) => ({ ...line, DATE_PAYED: NOW })) });
  const { items, ticket } = device.getState().cart;
  expect([ticket, ...items.map(({ NAME, QUANTITY, TOTAL }) => [NAME, QUANTITY, TOTAL])]).toEqual([
    null,
    [latte.NAME, 1, latte.TOTAL],
    [cookie.NAME, 2, 2 * cookie.TOTAL],
  ]);
  expect(jest.mocked(systemAlert).mock.calls[0]![1]).toBe(
    `Paid as it was before you changed it: ${bagel.NAME}. What you had added and not saved stays in the cart, as a new sale.`,
  );
});

test("a paid order that is open again stays in the cart when the news of its payment comes late", () => {
  const paid = examplePaidTicket();
  const added = exampleLine(exampleProducts.cookie);
  const ITEMS = [...paid.ITEMS, added];
  const device = setup({
    tickets: { data: [{ ...paid, ITEMS, savedItems: paid.ITEMS }] },
    cart: { ticket: paid.UNIQUE_ID, items: ITEMS },
    ticket: { id: paid.ID, items: ITEMS }, // it may be at checkout by now
    shop: { device: exampleDevices.front },
  });
  const LAST_ACTION = { DEVICE_ID: exampleDevices.front.ID } as PaymentAction;
  device.hear("TICKET_PROCESSED", { ...paid, PAYMENT_INTENT: { ...paid.PAYMENT_INTENT, LAST_ACTION } });
  expect(device.getState().cart.ticket).toBe(paid.UNIQUE_ID);
  expect(device.tickets()[0]!.ITEMS).toHaveLength(ITEMS.length);
  expect(systemAlert).not.toHaveBeenCalled();
});

describe("slips and sounds", () => {
  const printed = () =>
    jest.mocked(printNetworkReceipt).mock.calls.map(([, ticket, options]) => ({
      lines: ticket!.ITEMS.length,
      placed: options?.placed,
      kitchen: options?.isKitchenSend,
    }));
  const slip = (lines: number, kitchen: boolean) => ({ lines, placed: true, kitchen });
  const shop = { deviceSettings: { CHECKOUT_SOUND: "1", CHECKOUT_MOBILE_SOUND: "0" } };

  test("a new ticket prints once, unless it is only saved or must not print", () => {
    const device = setup({ shop });
    const sold = examplePaidTicket();
    device.hear("TICKET_CREATE", sold);
    device.hear("TICKET_CREATE", sold); // the event was doubled
    device.hear("TICKET_CREATE", exampleTicket({ DATE_SENT: null }));
    const quiet = examplePaidTicket({ IGNORE_PRINT_TICKET: 1 });
    device.hear("TICKET_CREATE", quiet);
    expect(device.tickets()).toHaveLength(3);
    expect(printed()).toEqual([slip(1, false)]);
    expect(playSoundFile).toHaveBeenCalledTimes(1);
    // Somebody asks for the whole ticket: nothing on it counts as printed before.
    device.hear("TICKET_PRINT", sold);
    expect(printed()).toHaveLength(2);
    expect(jest.mocked(printNetworkReceipt).mock.lastCall![1]!.BATCHES).toEqual([]);
    expect(playSoundFile).toHaveBeenCalledTimes(1);
    device.hear("TICKET_SENT", quiet);
    jest.advanceTimersByTime(100);
    expect(printed()).toHaveLength(3);
    // The same for the guests of a table, whether it was split off another one or this device has never heard of it: their
    // bill is on it.
    const table = exampleTicket({ TICKET_TYPE_TYPE: "TABLE", DATE_SENT: NOW });
    const part = exampleTicket({ TICKET_TYPE_TYPE: "TABLE", DATE_SENT: NOW, IGNORE_PRINT_TICKET: 1 });
    device.hear("TICKET_CREATE", part);
    for (const asked of [table, part]) device.hear("TICKET_PRINT", asked);
    expect(printed().slice(3)).toEqual([slip(1, false), slip(1, false)]);
  });

  test("every send to the kitchen prints its own batch, with what arrives right after it", async () => {
    const device = setup({ shop });
    const saved = exampleTicket({ DATE_SENT: null });
    device.hear("TICKET_CREATE", saved);
    const one = { ...saved, DATE_SENT: NOW, BATCHES: [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }] };
    const two = {
      ...one,
      ITEMS: [...one.ITEMS, exampleLine()],
      BATCHES: [...one.BATCHES, { ...one.BATCHES[0]!, ID: 2 }],
    };
    device.hear("TICKET_SENT", one);
    device.hear("TICKET_SENT", one); // doubled
    device.hear("TICKET_SENT", two);
    const [late, unsent] = [exampleLine(undefined, { BATCH_ID: 2 }), exampleLine(undefined, { BATCH_ID: null })];
    const PAYMENT_INTENT = { ...two.PAYMENT_INTENT, TOTAL: two.PAYMENT_INTENT.TOTAL + unsent.TOTAL };
    device.hear("TICKET_UPDATE", { ...two, ITEMS: [...two.ITEMS, late, unsent], PAYMENT_INTENT });
    expect(printed()).toEqual([]);
    jest.advanceTimersByTime(100);
    expect(printed()).toEqual([slip(1, true), slip(3, true)]);
    expect(jest.mocked(printNetworkReceipt).mock.lastCall![1]!.PAYMENT_INTENT).toEqual(two.PAYMENT_INTENT);
    jest.advanceTimersByTime(5000);
    jest.mocked(fetchTicket).mockImplementation(async () => device.tickets()[0]!);
    device.hear("TICKET_SENT", saved.UNIQUE_ID); // again, on purpose
    await jest.advanceTimersByTimeAsync(100);
    expect(printed()).toHaveLength(3);
    device.hear("TICKET_SENT", "tick_unknown");
    await jest.advanceTimersByTimeAsync(100);
    expect(printed()).toHaveLength(3);
  });

  test.each(["by the ticket's id alone", "as a batch, and a slip to print"])(
    "each round of a table prints what is new, once, where it is told %s",
    async (way) => {
      const line = (BATCH_ID: number) => exampleLine(exampleProducts.latte, { BATCH_ID });
      const BATCHES = [1, 2, 3, 4].map((ID) => ({ ID, DATE_CREATED: NOW + ID, DATE_SENT: NOW + ID }));
      const table = exampleTicket({ TICKET_TYPE_TYPE: "TABLE", BATCHES, ITEMS: BATCHES.map(({ ID }) => line(ID)) });
      const after = (rounds: number) => ({
        ...table,
        BATCHES: BATCHES.slice(0, rounds),
        ITEMS: table.ITEMS.slice(0, rounds),
      });
      const device = setup({ tickets: { data: [after(1)] } });
      device.dispatch(announceMissed() as never);
      const tell = async (rounds: number) => {
        jest.mocked(fetchTicket).mockResolvedValue(after(rounds));
        if (way.includes("id")) device.hear("TICKET_SENT", table.ID);
        else for (const event of ["TICKET_BATCH_SENT", "TICKET_PRINT"] as const) device.hear(event, after(rounds));
        await jest.advanceTimersByTimeAsync(100);
      };
      for (const rounds of [2, 3]) await tell(rounds);
      device.hear("TICKET_UPDATE", after(4));
      device.dispatch(announceMissed() as never); // after an outage, the tickets are read before the event comes
      await tell(4);
      const rounds = jest.mocked(printNetworkReceipt).mock.calls.map(([, ticket]) => ticket!.BATCHES.at(-1)!.ID);
      expect([rounds, device.tickets()]).toEqual([[2, 3, 4], [after(4)]]);
    },
  );

  test("a send that is told by its id prints at once, though somebody changes the order again and again", async () => {
    const ticket = exampleTicket();
    const BATCHES = [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }];
    const sent = { ...ticket, DATE_SENT: NOW, BATCHES, ITEMS: ticket.ITEMS.map((line) => ({ ...line, BATCH_ID: 1 })) };
    const device = setup({ tickets: { data: [ticket] } });
    let changes = 0;
    jest.mocked(fetchTicket).mockImplementation(async () => {
      device.hear("TICKET_UPDATE", { ...ticket, NAME: `Ada ${++changes}` });
      await asyncTimeout(1000);
      return sent as TicketRecord;
    });
    device.hear("TICKET_SENT", ticket.ID);
    await jest.advanceTimersByTimeAsync(1200);
    expect(printNetworkReceipt).toHaveBeenCalledTimes(1);
  });

  test.each(["split", "merged"])("a send that is told by its id prints whole when it is %s at once", async (way) => {
    const BATCHES = [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }];
    const ticket = exampleTicket({ DATE_SENT: null, ITEMS: [1, 2, 3].map(() => exampleLine()) });
    const other = exampleTicket({ DATE_SENT: null });
    const lines = ticket.ITEMS.map((line) => ({ ...line, BATCH_ID: 1 }));
    const device = setup({ tickets: { data: [ticket, other] } });
    device.dispatch(announceMissed() as never);
    const left = { ...ticket, DATE_SENT: NOW, BATCHES, ITEMS: lines.slice(2) };
    jest.mocked(fetchTicket).mockImplementation(async () => {
      await asyncTimeout(1000);
      if (way === "merged") throw { success: false, error: "REFUSED" };
      return left;
    });
    device.hear("TICKET_SENT", ticket.ID);
    if (way === "split") {
      device.hear("TICKET_UPDATE", left);
      device.hear("TICKET_CREATE", exampleTicket({ BATCHES, ITEMS: lines.slice(0, 2), IGNORE_PRINT_TICKET: 1 }));
    } else {
      device.hear("TICKET_UPDATE", { ...other, DATE_SENT: NOW, BATCHES, ITEMS: [...other.ITEMS, ...lines] });
      device.hear("DELETE_TICKET", ticket.UNIQUE_ID);
    }
    await jest.advanceTimersByTimeAsync(3000);
    expect(printed().map(({ lines }) => lines)).toEqual(way === "split" ? [2, 1] : [3]);
  });

  test("a second send right after the first prints also where its batch doesn't tell when, or there is none", () => {
    const line = (BATCH_ID: number) => exampleLine(exampleProducts.latte, { BATCH_ID });
    const batch = (ID: number) => ({ ID, DATE_CREATED: NOW });
    const one = exampleTicket({ BATCHES: [batch(1)], ITEMS: [line(1)] });
    const two = { ...one, BATCHES: [batch(1), batch(2)] };
    const more = { ...two, ITEMS: [...one.ITEMS, line(2), line(2)] };
    const twice = { ...more, ITEMS: more.ITEMS.with(2, { ...more.ITEMS[2]!, QUANTITY: 2 }) };
    const device = setup({ shop });
    for (const ticket of [one, one, two, more, more, one, twice]) {
      device.hear("TICKET_SENT", ticket);
      jest.advanceTimersByTime(100);
    }
    expect(printed()).toEqual([slip(1, true), slip(1, true), slip(3, true), slip(3, true)]);
  });

  test("what is merged or split right after its send prints whole", () => {
    const BATCHES = [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }];
    const line = () => exampleLine(exampleProducts.latte, { BATCH_ID: 1 });
    const [merged, split, target] = [2, 3, 1].map((count) =>
      exampleTicket({ BATCHES, ITEMS: Array.from({ length: count }, line) }),
    );
    const device = setup({ tickets: { data: [{ ...target!, BATCHES: [] }] } });
    device.hear("TICKET_SENT", merged);
    device.hear("TICKET_UPDATE", { ...target!, ITEMS: [...target!.ITEMS, ...merged!.ITEMS] });
    device.hear("DELETE_TICKET", merged!.UNIQUE_ID);
    jest.runAllTimers();
    device.hear("TICKET_SENT", split);
    device.hear("TICKET_UPDATE", { ...split!, ITEMS: split!.ITEMS.slice(0, 1) });
    device.hear("TICKET_CREATE", exampleTicket({ BATCHES, ITEMS: split!.ITEMS.slice(1), IGNORE_PRINT_TICKET: 1 }));
    jest.runAllTimers();
    const cancelled = exampleTicket();
    device.hear("TICKET_SENT", cancelled);
    device.hear("DELETE_TICKET", cancelled.UNIQUE_ID);
    jest.runAllTimers();
    expect(printed()).toEqual([slip(2, true), slip(3, true)]);
  });

  test("what a crossing list has undone right after its send prints when it is put back, once", () => {
    const BATCHES = [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }];
    const [latte, cookie] = ["latte", "cookie"].map((name) =>
      exampleLine(exampleProducts[name as "latte"], { BATCH_ID: 1 }),
    ) as [LineItem, LineItem];
    const sent = exampleTicket({ BATCHES, ITEMS: [latte, cookie] });
    const device = setup();
    device.hear("TICKET_SENT", sent);
    device.hear("TICKET_UPDATE", { ...sent, ITEMS: [latte] });
    jest.advanceTimersByTime(100);
    const back = { ...sent, ITEMS: [latte, { ...cookie, ID: 2_000_099, CART_ID: cookie.ID }] };
    for (const news of [back, back]) device.hear("TICKET_UPDATE", news);
    expect(printed()).toEqual([slip(1, true), slip(1, true)]);
  });

  test("an order that is paid, and done, right after its send prints all the same", () => {
    const device = setup();
    const saved = exampleTicket();
    const paid = { ...examplePaidTicket({ ITEMS: saved.ITEMS }), ID: saved.ID, UNIQUE_ID: saved.UNIQUE_ID };
    device.hear("TICKET_SENT", saved);
    device.hear("TICKET_PROCESSED", paid);
    device.hear("TICKET_COMPLETED", { TICKET: saved.UNIQUE_ID });
    expect(device.tickets()).toEqual([]);
    jest.runAllTimers();
    expect(printed()).toEqual([slip(1, true)]);
  });

  test("what has completed itself while the line was down is still to be made: it prints, or is asked about", () => {
    const done = { DATE_COMPLETED: NOW, DATE_CREATED: NOW };
    const sold = (minutes: number, line: Partial<LineItem> = { AUTO_COMPLETED: 1 }, more = {}) => {
      const ITEMS = [exampleLine(exampleProducts.latte, { ...done, ...line })];
      return examplePaidTicket({ ...done, DATE_SENT: NOW - minutes * 60_000, ITEMS, ...more });
    };
    const [early, now, late] = [sold(60), sold(1), sold(30)];
    const device = setup();
    device.dispatch(announceMissed([early]) as never); // just bound: all that was before
    const handedOut = sold(1, {}); // while its register was offline
    const voided = sold(1, undefined, { DATE_VOIDED: NOW });
    device.dispatch(announceMissed([early, now, late, handedOut, voided]) as never);
    expect(printed()).toEqual([slip(1, false)]);
    const { hardware, tickets } = device.getState();
    expect(selectWanted(hardware.lateSends, tickets.data)).toEqual([late]);
  });

  test("nobody is offered the slips of an order that is voided or deleted", () => {
    const sent = (TICKET_NUMBER: number) => {
      const BATCHES = [{ ID: TICKET_NUMBER, DATE_CREATED: NOW, DATE_SENT: NOW - 1_800_000 }];
      return exampleTicket({
        TICKET_NUMBER,
        BATCHES,
        ITEMS: [exampleLine(exampleProducts.latte, { AUTO_COMPLETED: 1 })],
      });
    };
    const [kept, voided, deleted, merged] = [1, 2, 3, 4].map(sent) as [TicketRecord, ...TicketRecord[]] &
      TicketRecord[];
    const data = [kept, voided!, deleted!, merged!];
    const failedPrints = data.map(({ ID }) => ({ ID, ticket: ID }));
    const device = setup({ hardware: { announcedSends: [], failedPrints }, tickets: { data } });
    device.dispatch(announceMissed() as never);
    device.hear("TICKET_UPDATE", { ...voided, DATE_VOIDED: NOW });
    device.hear("DELETE_TICKET", deleted!.UNIQUE_ID);
    device.hear("DELETE_TICKET", merged!.UNIQUE_ID);
    device.hear("TICKET_UPDATE", { ...kept, BATCHES: [...kept.BATCHES, ...merged!.BATCHES] });
    jest.runAllTimers();
    const { hardware } = device.getState();
    expect(hardware.failedPrints.map(({ ticket }) => ticket)).toEqual([kept.ID, merged!.ID]);
    expect(hardware.lateSends).toEqual([kept, merged]);
  });

  test("what was sent while the line was down prints when it is back", () => {
    const batch = (ID: number) => ({ ID, DATE_CREATED: NOW, DATE_SENT: NOW });
    const line = (BATCH_ID: number) => exampleLine(exampleProducts.latte, { BATCH_ID });
    const same = exampleTicket();
    const saved = exampleTicket({ DATE_SENT: null });
    const table = exampleTicket({ TICKET_TYPE_TYPE: "TABLE", BATCHES: [batch(1)], ITEMS: [line(1)] });
    const device = setup({ tickets: { data: [same, saved, table] } });
    device.dispatch(announceMissed() as never);
    expect(printed()).toEqual([]);

    const data = [
      same,
      { ...saved, DATE_SENT: NOW, BATCHES: [batch(7)], ITEMS: [line(7), line(7)] },
      exampleTicket({ BATCHES: [batch(1)], ITEMS: [line(1)] }), // split off the table's: it has had its slip
      // Sent twice: each time the kitchen gets its own slip.
      {
        ...table,
        BATCHES: [1, 2, 3].map(batch),
        ITEMS: [line(1), line(2), line(2), line(2), line(3)],
      },
      examplePaidTicket(),
      examplePaidTicket({ IGNORE_PRINT_TICKET: 1 }),
      exampleTicket({ DATE_COMPLETED: NOW }),
      exampleTicket({ DATE_SENT: null }),
    ];
    device.dispatch(updateTicketData(data));
    for (const _ of ["loaded", "loaded again"]) device.dispatch(announceMissed() as never);
    device.hear("TICKET_SENT", data[1]); // told after all, a little late
    jest.runAllTimers();
    expect(printed()).toEqual([slip(2, true), slip(4, true), slip(5, true), slip(1, false)]);
  });

  test("of what was sent half an hour ago, a device that comes back asks whether it is still to print", () => {
    const sent = (minutes: number, more = {}) => exampleTicket({ DATE_SENT: NOW - minutes * 60_000, ...more });
    const [late, noBatch, merged] = [sent(30), sent(40, { BATCHES: [] }), sent(50)] as const;
    const made = { ITEMS: [exampleLine(exampleProducts.latte, { DATE_COMPLETED: NOW })] };
    const data = [late, noBatch, merged, sent(30, made), sent(30, { PLATFORM: "WEB" }), sent(24 * 60)];
    const device = setup({ hardware: { announcedSends: [] }, tickets: { data } });
    for (const _ of ["a first outage", "a second one"]) device.dispatch(announceMissed() as never);
    const { lateSends } = device.getState().hardware;
    expect([printed(), lateSends]).toEqual([[], [late, noBatch, merged]]);

    // A restart finds again what nobody has answered for, and nothing else.
    const { announcedSends } = device.getState().hardware;
    const restarted = setup({ hardware: { announcedSends: announcedSends! }, tickets: { data } });
    restarted.dispatch(announceMissed() as never);
    expect(restarted.getState().hardware.lateSends).toEqual(lateSends);
    restarted.dispatch(printLate([late]) as never);
    restarted.dispatch(dismissLate([noBatch]) as never);
    restarted.hear("TICKET_SENT", merged); // somebody has sent it again
    jest.runAllTimers();
    expect([printed(), restarted.getState().hardware.lateSends]).toEqual([[slip(1, true), slip(1, true)], []]);
  });

  test("what was read after an outage doesn't print again when its event comes late, with a line that is gone by now", () => {
    const line = (BATCH_ID: number) => exampleLine(exampleProducts.latte, { BATCH_ID });
    const BATCHES = [1, 2].map((ID) => ({ ID, DATE_CREATED: NOW + ID, DATE_SENT: NOW + ID }));
    const sent = exampleTicket({ BATCHES, ITEMS: [line(1), line(1), line(2)] });
    const device = setup({ hardware: { announcedSends: [`${sent.ID}/1`] } });
    device.dispatch(updateTicketData([{ ...sent, ITEMS: sent.ITEMS.slice(1) }]));
    device.dispatch(announceMissed() as never);
    device.hear("TICKET_SENT", sent);
    jest.runAllTimers();
    expect(printed()).toHaveLength(1);
  });

  test("what was sent while the line was down prints whole, also when it is split before the tickets are read", () => {
    const device = setup();
    device.dispatch(announceMissed() as never);
    const BATCHES = [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }];
    const line = () => exampleLine(exampleProducts.latte, { BATCH_ID: 1 });
    device.hear("TICKET_UPDATE", exampleTicket({ BATCHES, ITEMS: [line()] }));
    device.hear("TICKET_CREATE", exampleTicket({ BATCHES, ITEMS: [line(), line()], IGNORE_PRINT_TICKET: 1 }));
    expect(printed()).toEqual([]);
    device.dispatch(announceMissed() as never);
    expect(printed()).toEqual([slip(1, true), slip(2, true)]);
  });

  test("what was sent while the line was down prints, also when a split takes it to a ticket of its own meanwhile", () => {
    const device = setup();
    device.dispatch(announceMissed() as never);
    device.dispatch(markWhole(false) as never);
    const part = { BATCHES: [{ ID: 1, DATE_CREATED: NOW, DATE_SENT: NOW }], IGNORE_PRINT_TICKET: 1 as const };
    device.hear("TICKET_UPDATE", exampleTicket({ DATE_SENT: null })); // the rest, which nobody has sent
    device.hear(
      "TICKET_CREATE",
      exampleTicket({ ...part, ITEMS: [exampleLine(exampleProducts.latte, { BATCH_ID: 1 })] }),
    );
    device.dispatch(announceMissed() as never);
    expect(printed()).toEqual([slip(1, true)]);
  });

  test("a slip that is just due when the app ends comes after its restart", () => {
    const device = setup({ hardware: { announcedSends: [] } });
    const ticket = exampleTicket();
    device.hear("TICKET_SENT", ticket);
    device.dispatch(announceMissed() as never); // the line has just come back
    const { announcedSends } = device.getState().hardware;
    const restarted = setup({ hardware: { announcedSends }, tickets: { data: [ticket] } });
    restarted.dispatch(announceMissed() as never);
    expect(printed()).toHaveLength(1);
  });

  test("an order that is told again when it is done doesn't come back", () => {
    const device = setup({ shop });
    const sold = examplePaidTicket();
    device.hear("TICKET_CREATE", sold);
    device.hear("LINE_ITEMS_STARTED", { TICKET: sold.UNIQUE_ID, ITEMS: [sold.ITEMS[0]!.ID] });
    device.hear("TICKET_CREATE", sold);
    expect(device.tickets()[0]!.ITEMS[0]!.DATE_STARTED).toBe(NOW);
    device.hear("TICKET_COMPLETED", { TICKET: sold.UNIQUE_ID });
    device.hear("TICKET_CREATE", sold);
    expect(device.tickets()).toEqual([]);
  });

  const latte = exampleProducts.latte;
  const rings: [what: string, rings: boolean, settings: DeviceSettings, ticket: Partial<TicketRecord>][] = [
    ["an order from the web", true, {}, {}],
    ["nothing while it is off", false, { CHECKOUT_SOUND: undefined }, {}],
    ["no sale of a register", false, {}, { PLATFORM: "POS" }],
    ["a register's sale where it is to", true, { CHECKOUT_MOBILE_SOUND: "0" }, { PLATFORM: "POS" }],
    ["its categories", true, { TICKET_CATEGORIES: `[${latte.CATEGORY_ID}]` }, {}],
    ["no others", false, { TICKET_CATEGORIES: "[5]" }, {}],
    ["a product in spite of its category", true, { TICKET_CATEGORIES: "[5]", TICKET_PRODUCTS: `[${latte.ID}]` }, {}],
    ["a new product", true, { TICKET_CATEGORIES: "[5]" }, { ITEMS: [exampleLine(latte, { OBJECT_ID: 4711 })] }],
    ["everything, with a filter nobody can read", true, { TICKET_CATEGORIES: "[99" }, {}],
    ["nothing that is done", false, {}, { ITEMS: [exampleLine(latte, { DATE_COMPLETED: 1 })] }],
    ["no tips and gift cards", false, {}, { ITEMS: [exampleLine(latte, { TYPE: "TIP" })] }],
    ["its registers", false, { TICKET_DEVICES: "[2]" }, {}],
    ["what no register took", true, { TICKET_DEVICES: "[2]" }, { DEVICE_ID: null }],
    ["its platforms", false, { TICKET_PLATFORMS: '["MOBILE"]' }, {}],
    ["its order types", false, { TICKET_TYPES: "[2]" }, {}],
  ];
  test.each(rings)("a device rings for %s: %s", (_what, expected, settings, ticket) => {
    const deviceSettings = { CHECKOUT_SOUND: "1", ...settings } as never;
    const device = setup({ shop: { deviceSettings, devices: Object.values(exampleDevices) }, menu: exampleMenu });
    device.hear("TICKET_CREATE", exampleTicket({ PLATFORM: "WEB", ...ticket }));
    expect(playSoundFile).toHaveBeenCalledTimes(expected ? 1 : 0);
  });
});

describe("the card payment and its reader", () => {
  test("checkout follows the payment that it waits for", () => {
    const device = setup({ checkout: { stripePaymentIntent: { id: "pi_1", status: "processing" } } });
    const intent = () => device.getState().checkout.stripePaymentIntent;
    device.hear("PAYMENT_FAILED", { id: "pi_2", status: "requires_payment_method" });
    expect(intent()?.status).toBe("processing");
    device.hear("PAYMENT_PROCESSING", { id: "pi_1", status: "requires_capture" });
    expect(intent()).toEqual({ id: "pi_1", status: "requires_capture" });
    device.hear("PAYMENT_FAILED", { id: "pi_1", last_payment_error: {} });
    expect(intent()).toEqual({ id: "pi_1", status: "payment_failed", last_payment_error: {} });
  });

  test.each([
    [2000, "CONNECTED"],
    [2001, "DECENT"],
    [5000, "DECENT"],
    [5001, "SLOW"],
    [10_000, "SLOW"],
    [10_001, "VERY_SLOW"],
  ])("an answer after %d ms makes the link %s", (latency, level) => {
    const readerPings = {
      ping_1: { UNIQUE_ID: "ping_1", DATE_CREATED: 1 },
      ping_2: { UNIQUE_ID: "ping_2", DATE_CREATED: 2 },
    };
    const device = setup({ shop: { device: { ID: 1 } }, connection: { readerPings } });
    const pong = { DEVICE_ID: 1, READER_ID: 7, UNIQUE_ID: "ping_1", DATE_CREATED: NOW - latency };
    device.hear("STATUS_PONG", { ...pong, DEVICE_ID: 2 });
    expect(request).not.toHaveBeenCalled();
    device.hear("STATUS_PONG", pong);
    expect(device.getState().connection).toMatchObject({ readerStatus: level, readerPings: { ping_2: {} } });
    expect(device.getState().connection.readerPings).not.toHaveProperty("ping_1");
    expect(jest.mocked(request).mock.calls).toEqual([["readers/ponged/7", "POST", { DATE_CONFIRMED: NOW, ...pong }]]);
  });
});

describe("other records", () => {
  const open = { ID: 1, PHONE: "1", DATE_CLOSED: null };
  const read = { ID: 2, PHONE: "1", DATE_CLOSED: 5 };
  const someone = { ID: 3, PHONE: "2", DATE_CLOSED: null };
  const delivery = (ID: number, more: object = {}) => ({ ID, DELIVERY: { ID: ID + 100, ...more } });

  const cases: [event: keyof typeof events, payload: unknown, held: Held, becomes: object][] = [
    ["SETTINGS_UPDATE", { B: "2" }, { shop: { settings: { A: "1" } } }, { shop: { settings: { B: "2" } } }],
    ["SETTING_UPDATE", { B: "2" }, { shop: { settings: { A: "1" } } }, { shop: { settings: { A: "1", B: "2" } } }],
    ["SUPPORT_TEXT", open, { shop: { supportTexts: [open, read] } }, { shop: { supportTexts: [open, read] } }],
    ["SUPPORT_TEXT", open, { shop: { supportTexts: [read] } }, { shop: { supportTexts: [read, open] } }],
    [
      "SUPPORT_TEXT_CLOSED",
      "1",
      { shop: { supportTexts: [open, read, someone] } },
      { shop: { supportTexts: [{ DATE_CLOSED: NOW }, { DATE_CLOSED: NOW }, someone] } },
    ],
    [
      "ALL_SUPPORT_TEXT_CLOSED",
      undefined,
      { shop: { supportTexts: [open, read, someone] } },
      { shop: { supportTexts: [{ DATE_CLOSED: NOW }, read, { DATE_CLOSED: NOW }] } },
    ],
    [
      "EMPLOYEE_CLOCK_OUT",
      { ID: 1, DATE_END: 9 },
      { management: { timesheets: [{ ID: 1, RATE: 5 }, { ID: 2 }] } },
      { management: { timesheets: [{ ID: 1, DATE_END: 9 }, { ID: 2 }] } },
    ],
    [
      "BREAK_START",
      { ID: 2 },
      { management: { breaks: [{ ID: 1 }] } },
      { management: { breaks: [{ ID: 1 }, { ID: 2 }] } },
    ],
    [
      "PAYIN_INSERT",
      { AMOUNT: 500, MANAGEMENT_ID: 4 },
      { cash: { data: [{ ID: 4 }, { ID: 5, MANAGEMENT_ID: 4, PAYINS: [] }] } },
      { cash: { data: [{ ID: 4 }, { PAYINS: [{ AMOUNT: 500 }] }] } },
    ],
    [
      "INGREDIENT_LOG_INSERT",
      { INGREDIENT_ID: 1, STOCK: 3, DATE_CREATED: 9 },
      { ingredient: { data: [{ ID: 1, NAME: "Milk" }] }, menu: { products: [{ ID: 1, INGREDIENTS: [{ ID: 1 }] }] } },
      {
        ingredient: { data: [{ NAME: "Milk", STOCK: 3, LAST_STOCKED: 9 }] },
        menu: { products: [{ INGREDIENTS: [{ STOCK: 3 }] }] },
      },
    ],
    [
      "INGREDIENT_UPDATE",
      { ID: 1, NAME: "Oat Milk" },
      { supply: { data: [{ ID: 1, CURRENT_STOCK: 4 }] } },
      { supply: { data: [{ NAME: "Oat Milk", CURRENT_STOCK: 4 }] } },
    ],
    [
      "PRODUCT_QUANTITY_UPDATE",
      { id: "1", quantity: 4 },
      { menu: { products: [{ ID: 1, INVENTORY: 5 }] } },
      { menu: { products: [{ INVENTORY: 4 }] } },
    ],
    [
      "TABLE_DELETE",
      { ID: 1, NAME: "x" },
      { table: { data: [{ ID: 1 }] } },
      { table: { data: [{ ID: 1, NAME: "x" }] } },
    ],
    [
      "RUN_INSERT",
      { ID: 8, TICKETS: [{ ID: 1 }] },
      { tickets: { data: [delivery(1), delivery(2)] } },
      { delivery: { runs: [{ ID: 8 }] }, tickets: { data: [{ DELIVERY: { DELIVERY_RUN_ID: 8 } }, delivery(2)] } },
    ],
    [
      "RUN_CLOSE",
      "8",
      {
        delivery: {
          runs: [{ ID: 8, TICKETS: [delivery(1, { DATE_DELIVERED: 5 }), delivery(2, { DATE_DELIVERED: null })] }],
        },
      },
      {
        delivery: {
          runs: [
            {
              DATE_ARRIVED: NOW,
              TICKETS: [{ DELIVERY: { DATE_DELIVERED: 5 } }, { DELIVERY: { DATE_DELIVERED: NOW } }],
            },
          ],
        },
      },
    ],
    [
      "ORDER_ARRIVED",
      "1",
      {
        shop: { settings: { TICKET_SYSTEM_BETA: "1" } },
        tickets: { data: [delivery(1, { DELIVERY_RUN_ID: 8 })] },
        delivery: { runs: [{ ID: 8, TICKETS: [delivery(1)] }] },
      },
      {
        tickets: { data: [{ DELIVERY: { DATE_ARRIVED: NOW } }] },
        delivery: { runs: [{ TICKETS: [{ DELIVERY: { DATE_ARRIVED: NOW } }] }] },
      },
    ],
    [
      "ORDER_DELIVERY_STARTED",
      1,
      { tickets: { orders: [{ ID: 1 }], data: [delivery(1)] } },
      { tickets: { orders: [{ DATE_DELIVERY_STARTED: NOW }], data: [delivery(1)] } },
    ],
    [
      "checkout",
      { ID: 1, NAME: "Ada" },
      { tickets: { orders: [{ ID: 1, TYPE: 2 }, { ID: 2 }] } },
      { tickets: { orders: [{ NAME: "Ada", TYPE: 2 }, { ID: 2 }] } },
    ],
    [
      "DAILY_TAB_UPDATE", // line 2 came after the tab was sent, line 3 comes now
      { ID: 1, DATE_SENT: 5, ITEMS: [1, 2, 3].map((DAILY_ITEM_ID) => ({ DAILY_ITEM_ID, DATE_STARTED: null })) },
      {
        tickets: {
          dailyTabs: [
            {
              ID: 1,
              NAME: "Ada",
              ITEMS: [{ DAILY_ITEM_ID: 1 }, { DAILY_ITEM_ID: 2, NEW_ITEM: true, DATE_STARTED: 7 }],
            },
          ],
        },
      },
      {
        tickets: {
          dailyTabs: [
            {
              NAME: "Ada",
              ITEMS: [
                { DAILY_ITEM_ID: 1, DATE_STARTED: null },
                { NEW_ITEM: true, DATE_STARTED: 7 },
                { NEW_ITEM: true, DATE_STARTED: null },
              ],
            },
          ],
        },
      },
    ],
    [
      "DELIVERY_CLAIM",
      { ORDER: { ID: 101 }, EMPLOYEE: null },
      { tickets: { data: [delivery(1, { EMPLOYEE_ID: 3 })] } },
      { tickets: { data: [{ DELIVERY: { EMPLOYEE_ID: null } }] } },
    ],
  ];
  test.each(cases)("%s %j", (event, payload, held, becomes) => {
    const device = setup(held);
    device.hear(event, payload);
    expect(device.getState()).toMatchObject(becomes);
    setup().hear(event, payload); // nothing held: nothing breaks
  });

  test("texts without a number don't take each other's place, and one that is told twice shows once", () => {
    const device = setup();
    const texts = ["Hi", "A table for two?", "At seven"].map((CONTENT) => ({ PHONE: "1", CONTENT, DATE_CREATED: NOW }));
    for (const text of [...texts, texts[2]]) device.hear("SUPPORT_TEXT", text);
    expect(device.getState().shop.supportTexts).toMatchObject(texts);
  });

  test("an event without its content wipes neither the settings nor the menu, and adds no ticket", () => {
    const device = setup({ shop: { settings: { A: "1" } }, menu: exampleMenu });
    const before = device.getState();
    expect(() => device.hear("SETTINGS_UPDATE", null)).toThrow();
    expect(() => device.hear("PARTNER_SYNC", { ID: 1 })).toThrow();
    for (const odd of [null, {}, { ...exampleTicket(), ITEMS: [null] }]) {
      for (const event of ["TICKET_CREATE", "TICKET_UPDATE", "TICKET_SOFT_UPDATE", "TICKET_SENT"] as const) {
        expect(() => device.hear(event, odd)).toThrow();
      }
    }
    expect(device.getState()).toBe(before);
  });

  test("a product of which only a part is told, and that isn't held, is read whole", async () => {
    const { latte } = exampleProducts;
    jest.mocked(request).mockResolvedValueOnce(latte);
    const device = setup();
    await device.hear("PRODUCT_UPDATE", { ID: latte.ID, POS_ENABLED: 1 });
    expect(device.getState().menu.products).toEqual([latte]);
  });

  test("a checklist of which only a part is told is read whole, and keeps its tasks when it is closed", async () => {
    const run = exampleRun();
    const { CHECKLIST, ...part } = run;
    for (const [event, payload] of [
      ["CHECKLIST_RAW_INSTANCE_INSERT", { ID: run.ID }],
      ["CHECKLIST_INSTANCE_INSERT", part],
    ] as const) {
      jest.mocked(request).mockResolvedValueOnce(run);
      const device = setup();
      await device.hear(event, payload);
      expect(request).toHaveBeenLastCalledWith(`checklists/instances/${run.ID}`);
      expect(device.getState().checklists.data).toEqual([run]);

      device.hear("CHECKLIST_INSTANCE_CLOSE", { ...run, CHECKLIST: null, TICKS: null, DATE_END: NOW });
      expect(device.getState().checklists.data).toEqual([{ ...run, DATE_END: NOW }]);
    }
  });
});
