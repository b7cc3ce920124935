import { fetchTicketDiscount } from "@/pricing/lines";
import { events } from "@/realtime/events";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { TAX_STATUSES, type TicketRecord } from "@/records/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import { newTicketID } from "./queuedSales";
import type { OrderDetails } from "./savedTickets";

const { forHere, wholesale } = exampleOrderTypes;
const { bagel, espresso } = exampleProducts;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

const named = (name: string) => demo.office.tickets.filter(({ NAME }) => NAME === name);
const linesOf = (name: string) =>
  named(name).flatMap(({ ITEMS }) => ITEMS.map(({ NAME, AMOUNT }) => `${NAME} ${AMOUNT}`));
const newOrder = () => ({ uniqueID: newTicketID() });
const details = (NAME: string, more: Partial<OrderDetails> = {}): OrderDetails => ({
  NAME,
  NOTES: "",
  TICKET_TYPE_ID: forHere.ID,
  DATE_SCHEDULED: null,
  PRE_AUTHORIZATION_ID: null,
  ...more,
});

test.each([
  ["the same form", "Ada"],
  ["another form", "Ida"],
])("after a lost answer the cart becomes one ticket, as the second try from %s has it", async (form, name) => {
  const { actions, getState } = openRegister(demo);
  actions.addCartLine(exampleLine());
  const order = newOrder();
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
  await expect(actions.createSavedTicket(order, details("Adda"))).rejects.toBeDefined();
  expect(getState().cart).toMatchObject({ ticket: null, items: [{}] });
  actions.addCartLine(exampleLine(espresso));
  await actions.createSavedTicket(form === "the same form" ? order : newOrder(), details(name));
  expect(named("Adda")).toEqual([]);
  expect(named(name)).toMatchObject([{ ITEMS: [{ NAME: "Latte" }, { NAME: "Espresso" }], DATE_SENT: null }]);
  expect(actions.fetchCartTicket()).toMatchObject({ NAME: name, UNIQUE_ID: order.uniqueID });
});

test("saving writes the lines that the ticket has now, and changes or removes its one tip and its phone", async () => {
  const { actions, getState } = openRegister(demo);
  const { uniqueID } = newOrder();
  await actions.createSavedTicket({ uniqueID }, details("Ben", { PHONE: "14155550161" }), 200);
  actions.addCartLine(exampleLine(espresso));
  await actions.changeSavedTicket(uniqueID, details("Ben", { TICKET_TYPE_ID: wholesale.ID }), 350);
  expect(linesOf("Ben")).toEqual([`Espresso ${espresso.PRICE}`, "Pre-Authorized Tip 350"]);
  expect(getState().cart.tax).toBe(false);
  await actions.changeSavedTicket(uniqueID, details("Bennet"));
  expect(linesOf("Bennet")).toEqual([`Espresso ${espresso.PRICE}`]);
  expect([getState().cart.tax, getState().ticket.name]).toEqual([true, "Bennet"]);
  expect([named("Bennet")[0]?.PHONE, getState().ticket.phone]).toEqual([null, null]);
});

test.each(["0", "1"])("an order saved without tax stays so, and only its changes are sent (%s)", async (early) => {
  const { actions, getState } = openRegister(demo, { deviceSettings: { SEND_NAMED_TICKETS: early } });
  const [order, name] = [newOrder(), `Kim ${early}`];
  actions.addCartLine(exampleLine(espresso));
  await actions.toggleCartTax();
  actions.fireNamedTicket(); // the kitchen has it already, where the device wants that
  await until(() => early === "0" || getState().ticket.id);
  await actions.createSavedTicket(order, details(name));
  await allAnswered();
  expect([getState().cart.tax, named(name)[0]!.PAYMENT_INTENT.TAX_STATUS]).toEqual([false, TAX_STATUSES.OFF]);
  demo.faults.add({ kind: "refuse", method: "PATCH", path: "tickets/*" });
  await actions.changeSavedTicket(order.uniqueID, details(name));
});

test("a new name doesn't take back the notes that another register has written at the same moment", async () => {
  const { actions } = openRegister(demo);
  const { uniqueID } = newOrder();
  await actions.createSavedTicket({ uniqueID }, details("Dan"));
  await demo.ask("PATCH", `tickets/${uniqueID}`, { NOTES: "No nuts" });
  await actions.changeSavedTicket(uniqueID, details("Dana"));
  expect(named("Dana")).toMatchObject([{ NOTES: "No nuts" }]);
});

test("a new name whose answer is lost shows here, too, once the order has been read", async () => {
  const { actions } = openRegister(demo);
  const { uniqueID } = newOrder();
  await actions.createSavedTicket({ uniqueID }, details("Hal"));
  demo.faults.add({ kind: "lose", method: "PATCH", path: "tickets/*", count: 1 });
  await expect(actions.changeSavedTicket(uniqueID, details("Hali"))).rejects.toBeInstanceOf(Error);
  await until(() => actions.fetchTicket(uniqueID)?.NAME === "Hali");
});

test("a new name for a discounted ticket doesn't take off what another register adds at the same moment", async () => {
  const { actions } = openRegister(demo);
  const { uniqueID } = newOrder();
  actions.addCartLine(exampleLine(espresso));
  actions.addTicketDiscount(fetchTicketDiscount({ discount: { ID: 5, TYPE: 1, CONTENT: 50 } }));
  await actions.createSavedTicket({ uniqueID }, details("Eve"));
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const changed = actions.changeSavedTicket(uniqueID, details("Evelyn"));
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `tickets/${uniqueID}/items`, { ITEMS: [exampleLine(bagel)] });
  reading();
  await changed;
  expect(named("Evelyn")[0]!.ITEMS.map(({ NAME }) => NAME)).toEqual(["Espresso", bagel.NAME]);
});

test("an order that another register sends to the kitchen while this one gives a discount isn't made twice", async () => {
  const { actions } = openRegister(demo);
  const { uniqueID } = newOrder();
  actions.addCartLine(exampleLine(espresso));
  await actions.createSavedTicket({ uniqueID }, details("Gil"));
  await allAnswered();
  const release = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  actions.addTicketDiscount(fetchTicketDiscount({ discount: { ID: 5, TYPE: 1, CONTENT: 50 } }));
  const saved = actions.uploadCartTicket();
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `tickets/${uniqueID}`, {});
  release();
  await saved;
  const [{ ITEMS, BATCHES, DISCOUNTS }] = named("Gil") as [TicketRecord];
  expect([ITEMS.map(({ BATCH_ID }) => BATCH_ID), DISCOUNTS.length]).toEqual([[BATCHES[0]!.ID], 1]);
});

test("a discount that another register has given meanwhile stays, and so does a new line of this one", async () => {
  const { actions } = openRegister(demo);
  const { uniqueID } = newOrder();
  actions.addCartLine(exampleLine(espresso));
  await actions.createSavedTicket({ uniqueID }, details("Fay"));
  actions.addCartLine(exampleLine(bagel));

  const other = openRegister(demo);
  await other.actions.loadTicketData();
  other.actions.chooseSavedTicket(other.actions.fetchTicket(uniqueID)!);
  other.actions.addTicketDiscount(fetchTicketDiscount({ discount: { ID: 5, TYPE: 1, CONTENT: 50 } }));
  await other.actions.changeSavedTicket(uniqueID, details("Fay"));

  await actions.loadTicketData();
  await actions.changeSavedTicket(uniqueID, details("Fay"));
  const halves = [espresso, bagel].map(({ NAME, PRICE }) => `${NAME} ${Math.floor(PRICE / 2)}`);
  expect(linesOf("Fay").sort()).toEqual(halves.sort());
  expect(named("Fay")).toMatchObject([{ DISCOUNTS: [{ PERCENT_AMOUNT: 50 }] }]);
});

test.each([
  ["refuse", true, []],
  ["lose", false, ["Pre-Authorized Tip 150"]],
] as const)(
  "a tip line that meets the fault '%s' is told as missing only when it is",
  async (kind, isTipMissing, lines) => {
    const { actions } = openRegister(demo);
    demo.faults.add({ kind, method: "POST", path: "tickets/*/items" });
    expect(await actions.createSavedTicket(newOrder(), details(kind), 150)).toMatchObject({ isTipMissing });
    expect(linesOf(kind)).toEqual(lines);
    expect(actions.fetchCartItems()).toHaveLength(lines.length);
  },
);

test("an agreed tip is asked for once where the back office tells its line alone", async () => {
  const { actions, dispatch } = openRegister(demo);
  await actions.createSavedTicket(newOrder(), details("Hal"), 200);
  dispatch(events.LINE_ITEM_INSERT(named("Hal")[0]!.ITEMS[0]!));
  expect(actions.fetchCartItems()).toHaveLength(1);
});

test("where the device wants that, the kitchen gets the ticket and the cart is free: the next sale is taxed", async () => {
  const { actions, getState } = openRegister(demo, { deviceSettings: { FLUSH_TICKET_ON_CREATE: "1" } });
  actions.addCartLine(exampleLine(bagel));
  const { sending } = await actions.createSavedTicket(newOrder(), details("Cleo", { TICKET_TYPE_ID: wholesale.ID }));
  await sending;
  expect(named("Cleo")).toMatchObject([{ DATE_SENT: expect.any(Number) }]);
  expect(getState().cart).toMatchObject({ ticket: null, items: [], tax: true });
});

test.each([
  ["has grown goes on with the ticket", false, "Dora"],
  ["holds the next sale is left alone", true, undefined],
])("when the answer is late, a cart that %s", async (_, isCleared, linked) => {
  const { actions } = openRegister(demo);
  const before = named("Dora").length;
  actions.addCartLine(exampleLine(bagel));
  const release = demo.faults.add({ kind: "hold", method: "POST", path: "tickets" });
  const created = actions.createSavedTicket(newOrder(), details("Dora"));
  await until(() => named("Dora").length > before);
  if (isCleared) actions.freeCart();
  actions.addCartLine(exampleLine(espresso));
  release();
  await created;
  expect(actions.fetchCartTicket()?.NAME).toBe(linked);
  expect(actions.fetchCartItems().map(({ NAME }) => NAME)).toEqual(isCleared ? ["Espresso"] : [bagel.NAME, "Espresso"]);
});

test.each<[string, Partial<OrderDetails>]>([
  ["a card that nobody holds", { PRE_AUTHORIZATION_ID: "pm_unknown" }],
  ["a delivery to nowhere", { DELIVERY: { PAY_AT_DOOR: 0, ADDRESS: { LINE_ONE: "Somewhere" } as never } }],
])("an order with %s is refused", async (_, more) => {
  const { actions } = openRegister(demo);
  await expect(actions.createSavedTicket(newOrder(), details("Eve", more))).rejects.toMatchObject({ success: false });
  expect(named("Eve")).toEqual([]);
});
