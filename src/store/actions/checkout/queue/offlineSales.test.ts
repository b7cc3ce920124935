import { systemAlert } from "@/platform/alert";
import { updateCartItem } from "@/pricing/cart";
import type { OfflineTicket, PaymentSource } from "@/records/checkout";
import { exampleDevices } from "@/records/examples";
import { exampleRawCard } from "@/records/examples/customers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { dropQueuedSale, settleSales } from "@/store/actions/checkout/journal/settleSales";
import { bindDevice } from "@/store/actions/session/session";
import { addDevice } from "../../../../../demo/api/login";
import type { Fault } from "../../../../../demo/faults";
import { exampleSecondLocation } from "../../../../../demo/seed/accounts";
import { type Demo, startDemo } from "../../../../../demo/server";
import { allAnswered } from "../../../../../tests/allAnswered";
import { openRegister } from "../../../../../tests/openRegister";
import { watchKitchen } from "../../../../../tests/watchKitchen";
import { sendOfflineSales } from "./offlineSales";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
// The pauses are a hundred times shorter here.
jest.mock("@/values/wait", () => {
  const asyncTimeout = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms >= 2500 ? ms / 100 : ms));
  return { asyncTimeout, asyncDelay: () => asyncTimeout(2) };
});

const { croissant, mug } = exampleProducts;

let demo: Demo;
let croissantsMade: () => number;
beforeEach(async () => {
  demo = await startDemo();
  croissantsMade = watchKitchen(demo, croissant);
});
afterEach(() => demo.close());

type Way = "new" | "fired" | "fired, answer lost" | "saved";

/** Sells a croissant and a mug for cash, without a connection at the end. */
async function sell(register: ReturnType<typeof openRegister>, way: Way = "new") {
  const { actions } = register;
  const ITEMS = [exampleLine(croissant), exampleLine(mug)];
  if (way === "saved") {
    const { data } = await demo.ask("POST", "tickets", { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS, DISCOUNTS: [] });
    await demo.ask("POST", `tickets/${data.ID}`, {});
    const saved = demo.office.tickets.get(data.ID)!;
    actions.updateCart(saved.ITEMS);
    actions.prepareTicket(saved);
  } else {
    actions.updateCart(ITEMS);
    actions.prepareTicket();
    actions.updateTicketType(1);
  }
  if (way === "fired, answer lost") demo.faults.add({ kind: "lose", path: "tickets*" });
  if (way.startsWith("fired")) {
    actions.fireTicket();
    await allAnswered();
  }
  actions.addAutoGratuity(100); // the kitchen's ticket doesn't have it
  const outage = demo.faults.add({ kind: "unreachable", path: "*" });
  actions.updateCheckoutOffline(true);
  actions.splitByLines(register.getState().ticket.items); // all at once, with the gratuity's share
  actions.updateSourceType("CASH");
  actions.updateSourceContent(5000);
  await actions.processSource();
  actions.cleanCheckout();
  actions.leaveCheckout();
  outage();
  demo.faults.clear();
}

const run = ({ dispatch }: ReturnType<typeof openRegister>, toKitchen = true, onProgress = () => {}) =>
  dispatch(sendOfflineSales({ toKitchen, onProgress }));

const payments = () =>
  demo.office.tickets.list().map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.PAYMENTS.map(({ TYPE }) => TYPE));

const ways: Way[] = ["new", "fired", "fired, answer lost", "saved"];
const faults: Omit<Fault, "count">[] = [
  { kind: "lose", method: "POST", path: "tickets" },
  { kind: "lose", method: "POST", path: "tickets/*/process" },
  { kind: "unreachable", method: "GET", path: "tickets/*" },
  { kind: "refuse", method: "GET", path: "tickets/*", error: "SERVER_ERROR" },
  { kind: "garble", path: "tickets/*" },
];

test.each(ways.flatMap((way) => faults.map((fault) => ({ way, fault }))))(
  "a sale ($way) is one ticket, made and paid once, after a failure ($fault.kind $fault.path)",
  async ({ way, fault }) => {
    const register = openRegister(demo);
    await sell(register, way);
    demo.faults.add({ ...fault, count: 1 });
    const [first] = await run(register);
    if (fault.kind === "lose") expect(first!.STATUS).toBe("DONE"); // it would be thrown away, and its money given back
    if (first!.STATUS === "ERROR") {
      expect(register.getState().offline.tickets).toMatchObject([
        { STATUS: "ERROR", EXTRA_STATUS: expect.any(String) },
      ]);
      await run(register);
    }
    expect(register.getState().offline.tickets).toEqual([]);
    expect(payments()).toEqual([["CASH"]]);
    expect(croissantsMade()).toBe(1);
  },
);

test("a sale that nobody could look up after its answer was lost leaves the queue once the line is back", async () => {
  const register = openRegister(demo);
  await sell(register);
  demo.faults.add({ kind: "lose", path: "tickets*" });
  await run(register);
  expect(register.getState().offline.tickets).toHaveLength(1);
  demo.faults.clear();
  await register.dispatch(settleSales());
  expect([register.getState().offline.tickets, payments()]).toEqual([[], [["CASH"]]]);
});

test("a sale whose saved order was deleted meanwhile gets one of its own", async () => {
  const register = openRegister(demo);
  await sell(register, "saved");
  await demo.ask("DELETE", `tickets/${demo.office.tickets.list()[0]!.ID}`, {});
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
  expect(payments()).toEqual([["CASH"]]);
});

test("a sale queued during the run stays, and the newest one is sent first", async () => {
  const register = openRegister(demo);
  for (let sale = 0; sale < 3; sale++) await sell(register);
  const queue = register.getState().offline.tickets;
  const seen: string[] = [];
  const late = { ...queue[0]!, UNIQUE_ID: "late" };
  const results = await register.dispatch(
    sendOfflineSales({
      toKitchen: false,
      onProgress: (sale, step, total) => {
        seen.push(`${sale.UNIQUE_ID} ${step}/${total}`);
        if (step === 2) register.actions.addOfflineTicket(late);
      },
    }),
  );
  const newestFirst = [...queue].reverse().map(({ UNIQUE_ID }) => UNIQUE_ID);
  expect(seen).toEqual(newestFirst.map((id, at) => `${id} ${at + 1}/3`));
  expect(results.map(({ STATUS }) => STATUS)).toEqual(["DONE", "DONE", "DONE"]);
  expect(register.getState().offline.tickets).toEqual([late]);
  // Handed out already: no kitchen makes them again.
  for (const { DATE_COMPLETED } of demo.office.tickets.list()) expect(DATE_COMPLETED).toEqual(expect.any(Number));
});

test("what isn't sent when the device turns to another location waits for its own", async () => {
  const register = openRegister(demo);
  for (let sale = 0; sale < 2; sale++) await sell(register);
  const home = register.getState().auth;
  const other = addDevice(demo.office, exampleSecondLocation.ID, "Truck");
  let isHome = true;
  await run(register, true, () => {
    if (isHome) register.dispatch(bindDevice(other.UNIQUE_ID, other.LOCATION_ID));
    isHome = false;
  });
  expect(payments()).toEqual([]);
  await register.dispatch(bindDevice(home.device!, home.location!));
  expect(register.getState().offline.tickets).toHaveLength(2);
});

test("whoever removes a sale that a card has paid reads nothing of an app that was closed", async () => {
  const register = openRegister(demo);
  await sell(register);
  const { getState, dispatch } = register;
  const SOURCES = [{ TYPE: "CARD_NOT_PRESENT", CONTENT: "pi_1", INTENT: { id: "pi_1" } }] as PaymentSource[];
  dispatch(dropQueuedSale({ ...getState().offline.tickets[0]!, SOURCES }));
  await allAnswered();
  expect([getState().offline.tickets, getState().offline.journal]).toEqual([[], []]);
});

test("a sale that waits for want of stock names what is short, and no cart, which it no longer has", async () => {
  const register = openRegister(demo);
  await sell(register);
  register.actions.updateMenu({ products: [{ ...croissant, INVENTORY: 0 }, mug] });
  demo.faults.add({ kind: "refuse", path: "tickets", error: "PRODUCT_OUT_OF_STOCK" });
  const [{ EXTRA_STATUS } = {}] = await run(register);
  expect(EXTRA_STATUS).toMatch(/^Butter Croissant is out of stock\. Raise/);
  demo.faults.clear();
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
});

test.each([
  ["order type was deleted", { TICKET_TYPE_ID: 999 }],
  ["seller was let go", { EMPLOYEE_ID: 999 }],
])("a sale whose %s meanwhile is sent all the same", async (_, gone) => {
  const register = openRegister(demo);
  await sell(register);
  register.actions.updateOfflineTickets(register.getState().offline.tickets.map((sale) => ({ ...sale, ...gone })));
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
});

const theTicket = () => demo.office.tickets.list()[0]!;

test.each([
  { way: "saved", isRefusedFirst: false },
  { way: "saved", isRefusedFirst: true },
  { way: "fired, answer lost", isRefusedFirst: false },
] as const)(
  "a sale whose ticket another register has paid stays in the queue (%j)",
  async ({ way, isRefusedFirst }) => {
    const register = openRegister(demo);
    await sell(register, way);
    demo.faults.add({ kind: "refuse", path: "tickets/*/process", error: "TICKET_LOCKED" });
    // Its lines are on the ticket then: the other cash is the very same.
    if (isRefusedFirst) expect(await run(register)).toMatchObject([{ EXTRA_STATUS: "TICKET_LOCKED" }]);
    demo.faults.clear();
    const SOURCES = [{ TYPE: "CASH", AMOUNT: theTicket().PAYMENT_INTENT.TOTAL, CONTENT: 5000 }];
    await demo.ask("POST", `tickets/${theTicket().ID}/process`, { SOURCES });
    await run(register);
    const reason = expect.stringContaining("paid on another device");
    expect(register.getState().offline.tickets).toMatchObject([{ STATUS: "ERROR", EXTRA_STATUS: reason }]);
  },
);

test("a sale whose answer was lost has paid its ticket, also when another register has sold more on that since", async () => {
  const register = openRegister(demo);
  await sell(register, "saved");
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets/*/process" });
  demo.faults.add({ kind: "unreachable", method: "GET", path: "tickets/*", skip: 1 });
  expect(await run(register)).toMatchObject([{ STATUS: "ERROR" }]);
  demo.faults.clear();
  const atTheBar = (path: string, body: object) =>
    demo.ask("POST", `tickets/${theTicket().ID}/${path}`, body, demo.signedIn(exampleDevices.bar));
  const latte = exampleLine(exampleProducts.latte);
  await atTheBar("items", { ITEMS: [latte] });
  await atTheBar("process", { SOURCES: [{ TYPE: "CASH", AMOUNT: latte.TOTAL, CONTENT: latte.TOTAL }] });
  await run(register);
  expect([register.getState().offline.tickets, payments()]).toEqual([[], [["CASH", "CASH"]]]);
});

test("what another register has sent to the kitchen since the sale isn't made again", async () => {
  const register = openRegister(demo);
  await sell(register, "saved");
  const unsent = (sale: OfflineTicket) => ({ ...sale, ITEMS: sale.ITEMS.map((line) => ({ ...line, BATCH_ID: null })) });
  register.actions.updateOfflineTickets(register.getState().offline.tickets.map(unsent));
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
  expect(croissantsMade()).toBe(1);
});

test("what another register has taken off since the sale goes to the kitchen again: it was paid", async () => {
  const register = openRegister(demo);
  await sell(register, "saved");
  const ticket = demo.office.tickets.list()[0]!;
  await demo.ask("DELETE", `tickets/${ticket.ID}/items/${ticket.ITEMS[0]!.ID}`);
  await run(register);
  const { ITEMS, BATCHES } = demo.office.tickets.get(ticket.ID)!;
  const sends = ITEMS.slice(0, 2).map(({ NAME, BATCH_ID }) => [NAME, BATCHES.findIndex(({ ID }) => ID === BATCH_ID)]);
  expect(sends).toEqual([
    [croissant.NAME, 1],
    [mug.NAME, 0],
  ]);
});

test("what another register has added to an order that was paid offline is still to pay, and made once", async () => {
  const register = openRegister(demo);
  await sell(register, "saved");
  register.actions.openTicket(theTicket());
  expect(register.getState().cart.ticket).toBeNull();

  const [one, other] = theTicket().ITEMS;
  const { items } = updateCartItem({ items: [{ ...one!, QUANTITY: 3, BATCH_ID: null }, other!, exampleLine(mug)] });
  await demo.ask("PUT", `tickets/${theTicket().ID}`, { ITEMS: items, DISCOUNTS: [] });
  const made = croissantsMade();
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
  const [paid, open] = demo.office.tickets.list();
  const linesOf = ({ ITEMS }: TicketRecord) =>
    ITEMS.map(({ QUANTITY, NAME, DATE_PAYED }) => [QUANTITY, NAME, !!DATE_PAYED]);
  expect(linesOf(paid!).slice(0, 2)).toEqual([
    [1, croissant.NAME, true],
    [1, mug.NAME, true],
  ]);
  expect(linesOf(open!)).toEqual([
    [2, croissant.NAME, false],
    [1, mug.NAME, false],
  ]);
  expect(payments()).toEqual([["CASH"], []]);
  expect(croissantsMade()).toBe(made);
  const place = expect.stringContaining(`#${open!.TICKET_NUMBER} Ada, under "Saved tickets"`);
  expect(systemAlert).toHaveBeenLastCalledWith("Added on Another Device", place);
});

test.each(["split", "merged", "merged, and its items were added anew,"])(
  "a sale whose ticket was %s elsewhere stays in the queue, and nothing is on two tickets",
  async (way) => {
    const register = openRegister(demo);
    await sell(register, "saved");
    const { ID, UNIQUE_ID, ITEMS } = theTicket();
    if (way === "split") {
      const TICKETS = ITEMS.map((line) => ({ items: [line], discounts: [] }));
      await demo.ask("POST", `tickets/${ID}/split`, { TICKETS });
    } else {
      const other = { NAME: "Ben", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(mug)], DISCOUNTS: [] };
      const { data } = await demo.ask("POST", "tickets", other);
      const whole = { ITEMS: [...data.ITEMS, ...ITEMS], DISCOUNTS: [], MERGED_TICKET: UNIQUE_ID };
      await demo.ask("POST", `tickets/${data.ID}/merge`, whole);
      const merged = demo.office.tickets.get(data.ID)!;
      const isNew = way !== "merged";
      if (isNew) merged.ITEMS = merged.ITEMS.map((line) => ({ ...line, ID: line.ID + 100 }));
    }
    const before = demo.office.tickets.list();
    const reason = expect.stringContaining("has moved items");
    expect(await run(register)).toMatchObject([{ STATUS: "ERROR", EXTRA_STATUS: reason }]);
    expect(demo.office.tickets.list()).toEqual(before);
  },
);

test("a keyed card whose gratuity was refused before the line failed is charged by the queue for what is due", async () => {
  const register = openRegister(demo);
  const { actions } = register;
  actions.updateCart([exampleLine(croissant)]);
  actions.prepareTicket();
  actions.updateTicketType(1);
  const total = actions.fetchTotal();
  actions.addAutoGratuity(300);
  actions.updateSourceType("CARD_NOT_PRESENT");
  await actions.chargeKeyedCard(exampleRawCard(), "", () => false);
  actions.removeAutoGratuity();
  actions.updateCheckoutOffline(true);
  await actions.applyTip(0);
  await allAnswered();
  expect(await run(register)).toMatchObject([{ STATUS: "DONE" }]);
  expect(theTicket().PAYMENT_INTENT.AMOUNT_PAYED).toBe(total);
});
