import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { events } from "@/realtime/events";
import { MINUTE } from "@/records/common";
import { examplePatrons } from "@/records/examples/customers";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { keyOf } from "@/records/lineNames";
import { SaleLeft } from "@/store/sale";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import type { Fault } from "../../../../demo/faults";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import { watchKitchen } from "../../../../tests/watchKitchen";

const { cookie, croissant, espresso, greenTea, latte } = exampleProducts;

let demo: Demo;
let croissantsMade: () => number;
beforeEach(async () => {
  demo = await startDemo();
  croissantsMade = watchKitchen(demo, croissant);
});
afterEach(() => demo.close());

const openRegisterAtKitchen = () => openRegister(demo, { deviceSettings: { FIRE_ON_ADD_ITEM: "1" } });
const namesOf = (lines: { NAME: string }[]) => lines.map(({ NAME }) => NAME);

const faults: [string, Fault | null][] = [
  ["with a quick back office", null],
  ["when the ticket's own reply is slow", { kind: "hold", method: "POST", path: "tickets", count: 1, delay: 60 }],
  ["when the ticket's own reply is lost", { kind: "lose", method: "POST", path: "tickets", count: 1 }],
  ["when the kitchen's reply is lost", { kind: "lose", method: "POST", path: "tickets/*", count: 1 }],
  ["when a save is slow", { kind: "hold", method: "POST", path: "tickets/*/items", count: 1, delay: 60 }],
  ["when a save's reply is lost", { kind: "lose", method: "POST", path: "tickets/*/items", count: 1 }],
  ["when a save never arrives", { kind: "unreachable", method: "POST", path: "tickets/*/items", count: 1 }],
];

test.each(faults)("each item is made once, on one ticket, %s", async (_, fault) => {
  const { actions, getState } = openRegisterAtKitchen();
  if (fault) demo.faults.add(fault);
  const saves: Promise<unknown>[] = [];
  for (const product of [croissant, cookie, croissant]) {
    saves.push(actions.putCartLine(exampleLine(product)).catch(ignore));
    await asyncTimeout(10);
  }
  const staleCookie = getState().cart.items[1]!; // as a dialog holds it that was opened before the replies
  await Promise.all(saves);
  await actions.removeCartLine(staleCookie);
  await actions.putCartLine(exampleLine(croissant));

  const tickets = demo.office.tickets.list();
  expect(tickets.map(({ ITEMS }) => namesOf(ITEMS))).toEqual([Array(3).fill(croissant.NAME)]);
  expect(getState().cart.ticket).toBe(tickets[0]!.UNIQUE_ID);
  expect(getState().cart.items.map(keyOf)).toEqual(tickets[0]!.ITEMS.map(keyOf));
  expect(croissantsMade()).toBe(3);
});

test("who takes back all that the kitchen got leaves no name and no missing tax; an order that was saved stays", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  const [patron] = examplePatrons(1);
  const takeBackAll = async () => {
    await actions.putCartLine(exampleLine(croissant));
    await actions.toggleCartTax();
    await actions.removeCartLine(getState().cart.items[0]!);
    jest.useFakeTimers({ doNotFake: ["nextTick", "setImmediate", "queueMicrotask", "performance"] });
    actions.watchEmptyCart();
    jest.advanceTimersByTime(2 * MINUTE);
    jest.useRealTimers();
  };
  const left = () => [getState().cart.ticket, getState().checkout.patron, getState().cart.tax];
  actions.updateCheckout({ patron });
  await takeBackAll();
  expect(left()).toEqual([null, null, true]);

  const [saved] = demo.office.tickets.list();
  await actions.loadTicketData();
  actions.openTicket(saved!);
  await takeBackAll();
  expect(getState().cart.ticket).toBe(saved!.UNIQUE_ID);
});

test("what is added while the order is being made gets there, though the list of orders is read at that moment", async () => {
  const { actions } = openRegisterAtKitchen();
  const hold = (method: string, path: string) => demo.faults.add({ kind: "hold", method, path, count: 1 });
  const [list, made, reading] = [hold("GET", "tickets"), hold("POST", "tickets"), hold("GET", "tickets/*")];
  const loaded = actions.loadTicketData();
  await until(() => demo.faults.list().length === 2);
  const saves = [croissant, cookie].map((product) => actions.putCartLine(exampleLine(product)));
  await until(() => demo.faults.list().length === 1);
  made();
  await until(() => demo.faults.list().length === 0);
  saves.push(actions.addTicketDiscount(fetchEmployeeDiscount(exampleMenu.discounts[0]!, null)));
  list();
  await loaded;
  reading();
  await Promise.all(saves);
  expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([[croissant.NAME, cookie.NAME]]);
});

test.each(["tickets", "tickets/tick_*"])(
  "a dollar off that cuts a line in two while the kitchen is told of it (%s) has nothing made once more",
  async (path) => {
    const { actions } = openRegisterAtKitchen();
    const release = demo.faults.add({ kind: "hold", method: "POST", path, count: 1 });
    const given = actions.putCartLine(exampleLine(croissant, { QUANTITY: 3 }));
    await until(() => demo.faults.list().length === 0);
    const dollar = { ID: null, NAME: "$ Custom Discount", TYPE: 0, CONTENT: 100 };
    const discounted = actions.addTicketDiscount(fetchEmployeeDiscount(dollar, null));
    release();
    await Promise.all([given, discounted]);
    expect(demo.office.tickets.list()[0]!.ITEMS.map(({ QUANTITY }) => QUANTITY)).toEqual([1, 2]);
    expect(croissantsMade()).toBe(3);
  },
);

test("what another register adds to the order stays on it, and what it splits off doesn't come back", async () => {
  const { actions } = openRegisterAtKitchen();
  await actions.putCartLine(exampleLine(croissant));
  await actions.putCartLine(exampleLine(cookie));
  const names = () => demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS));
  const [ticket] = demo.office.tickets.list();
  const TICKETS = ticket!.ITEMS.map((line) => ({ items: [line], discounts: [] }));
  await demo.ask("POST", `tickets/${ticket!.ID}/split`, { TICKETS });
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saves = [actions.putCartLine(exampleLine(espresso))];
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `tickets/${ticket!.ID}/items`, { ITEMS: [exampleLine(latte)] }); // at the same moment
  reading();
  saves.push(actions.putCartLine(exampleLine(greenTea)));
  await Promise.all(saves);
  expect(names().map((list) => list.sort())).toEqual([
    [croissant, espresso, greenTea, latte].map(({ NAME }) => NAME).sort(),
    [cookie.NAME],
  ]);
});

test.each([
  ["the order is on its way to the kitchen", { kind: "hold", path: "tickets/tick_*" }],
  ["a save's reply is lost", { kind: "lose", path: "tickets/*/items" }],
] as const)("what another register adds while %s isn't taken off by the next change", async (_, fault) => {
  const { actions } = openRegisterAtKitchen();
  await actions.putCartLine(exampleLine(croissant));
  const [ticket] = demo.office.tickets.list();
  const release = demo.faults.add({ ...fault, method: "POST", count: 1 });
  const saved = actions.putCartLine(exampleLine(cookie)).catch(ignore);
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `tickets/${ticket!.ID}/items`, { ITEMS: [exampleLine(latte)] });
  const next = actions.putCartLine(exampleLine(espresso));
  release();
  await Promise.all([saved, next]);
  const names = [croissant, cookie, latte, espresso].map(({ NAME }) => NAME);
  expect(namesOf(demo.office.tickets.list()[0]!.ITEMS).sort()).toEqual(names.sort());
});

test("an order that is left while another one is changed isn't made once more", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  const other = await demo.ask("POST", "tickets", { NAME: "Ben", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(latte)] });
  await actions.loadTicketData();
  await actions.putCartLine(exampleLine(croissant));
  const release = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/tick_*", count: 1 });
  const saved = actions.putCartLine(exampleLine(cookie));
  const details = { NAME: "Cy", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
  const changed = actions.changeSavedTicket(other.data.UNIQUE_ID, details);
  await until(() => demo.faults.list().length === 0);
  const left = actions.saveCartTicket({ isForKitchen: true });
  expect(getState().cart.ticket).toBeNull();
  release();
  await Promise.all([saved, changed, left]);
  await allAnswered();
  expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([
    ["Latte"],
    [croissant.NAME, cookie.NAME],
  ]);
});

test.each(["during", "after"])(
  "what is added to an order while another register charges it is only the next sale's (told %s the save)",
  async (time) => {
    const { actions, dispatch } = openRegisterAtKitchen();
    await actions.putCartLine(exampleLine(croissant));
    await actions.loadTicketData();
    const { ID, PAYMENT_INTENT } = demo.office.tickets.list()[0]!;
    const SOURCES = [{ TYPE: "CASH", AMOUNT: PAYMENT_INTENT.TOTAL, CONTENT: PAYMENT_INTENT.TOTAL }];
    await demo.ask("POST", `tickets/${ID}/process`, { SOURCES });
    const paid = demo.office.tickets.get(ID)!;
    const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
    const saved = actions.putCartLine(exampleLine(cookie)).catch(ignore);
    await until(() => demo.faults.list().length === 0);
    if (time === "after") {
      reading();
      await saved;
    }
    dispatch(events.TICKET_PROCESSED(paid));
    reading();
    await saved;
    await allAnswered();
    expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([[croissant.NAME], [cookie.NAME]]);
  },
);

test("the caller learns that an order didn't get to the kitchen, and the next change takes it along", async () => {
  const { actions } = openRegisterAtKitchen();
  demo.faults.add({ kind: "unreachable", path: "tickets*", count: 1 });
  await expect(actions.putCartLine(exampleLine(croissant))).rejects.toThrow("Network request failed");
  await actions.putCartLine(exampleLine(cookie));
  expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([[croissant.NAME, cookie.NAME]]);
});

test("what fails once the cart has left the order is told by who has left it", async () => {
  const { actions } = openRegisterAtKitchen();
  await actions.putCartLine(exampleLine(croissant));
  demo.faults.add({ kind: "unreachable", path: "tickets/*", count: 2 });
  const added = actions.putCartLine(exampleLine(cookie));
  const saved = actions.saveCartTicket({ isForKitchen: true });
  await expect(added).rejects.toThrow(SaleLeft);
  await expect(saved).rejects.toThrow("Network request failed");
});

test("what fails while the cart is charged, and given up, isn't made with the next sale", async () => {
  const { actions, dispatch } = openRegisterAtKitchen();
  await actions.putCartLine(exampleLine(croissant));
  const { fetch } = globalThis;
  let fail: (() => void) | undefined;
  globalThis.fetch = (address, init) =>
    init?.method === "POST" && /tick_\w+$/.test(String(address))
      ? new Promise((_, reject) => (fail = reject))
      : fetch(address, init);
  const added = actions.putCartLine(exampleLine(cookie)).catch(ignore);
  await until(() => fail);
  globalThis.fetch = fetch;
  dispatch(events.TICKET_UPDATE(demo.office.tickets.list()[0]!));
  const charged = actions.chargeCart();
  const cleared = actions.clearCart();
  const next = actions.putCartLine(exampleLine(espresso));
  fail!();
  await Promise.all([added, charged, cleared, next]);
  await allAnswered();
  expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([[espresso.NAME]]);
});

test("the first sale after a sign-out has a ticket of its own", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  await actions.putCartLine(exampleLine(croissant));
  const { auth, shop, menu } = getState();
  actions.resetStore();
  actions.updateAuthCredentials(auth);
  actions.updateShop(shop);
  actions.updateMenu(menu);
  await actions.putCartLine(exampleLine(cookie));
  expect(demo.office.tickets.list().map(({ ITEMS }) => namesOf(ITEMS))).toEqual([[croissant.NAME], [cookie.NAME]]);
});

test("a ticket that comes too late is taken back when the cart was emptied, and paid when it was charged", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  const holdReply = () => demo.faults.add({ kind: "hold", method: "POST", path: "tickets", count: 1 });
  const isMade = () => demo.office.tickets.list().length > 0;
  let release = holdReply();
  const given = actions.putCartLine(exampleLine(croissant));
  await until(isMade);
  actions.updateCart([]);
  release();
  await given;
  await allAnswered();
  expect(demo.office.tickets.list()).toEqual([]);

  release = holdReply();
  const charged = actions.putCartLine(exampleLine(croissant));
  await until(isMade);
  actions.prepareTicket();
  actions.updateTicketType(1);
  actions.updateSourceType("CASH");
  actions.updateSourceContent(actions.fetchSourceAmount());
  const paid = actions.processSource();
  await asyncTimeout(80); // the payment gets a head start on the ticket's reply
  release();
  await Promise.all([paid, charged]);
  await allAnswered();
  expect(getState()).toMatchObject({ checkout: { step: "RECEIPT" }, cart: { items: [], ticket: null } });
  const tickets = demo.office.tickets.list();
  expect(tickets.map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.AMOUNT_PAYED)).toEqual([tickets[0]!.PAYMENT_INTENT.TOTAL]);
  expect(croissantsMade()).toBe(1);
});

test("what was added while the order was made is paid, too, though the answer got lost and only its news has come", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
  await Promise.allSettled([croissant, cookie].map((product) => actions.putCartLine(exampleLine(product))));
  await actions.loadTicketData();
  await actions.chargeCart();
  actions.updateTicketType(1);
  actions.updateSourceType("CASH");
  actions.updateSourceContent(actions.fetchSourceAmount());
  await actions.processSource();
  const tickets = demo.office.tickets.list();
  expect([getState().checkout.step, tickets.map(({ ITEMS }) => namesOf(ITEMS))]).toEqual([
    "RECEIPT",
    [[croissant.NAME, cookie.NAME]],
  ]);
  expect(croissantsMade()).toBe(1);
});

test.each([true, false])(
  "an order that is named while it is on its way (%s) to the kitchen stays one ticket",
  async (isSlow) => {
    const { actions, getState } = openRegisterAtKitchen();
    const release = isSlow ? demo.faults.add({ kind: "hold", method: "POST", path: "tickets", count: 1 }) : ignore;
    const given = actions.putCartLine(exampleLine(croissant));
    await (isSlow ? until(() => demo.office.tickets.list().length) : given);
    const details = { NAME: "Ada", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
    const named = actions.createSavedTicket({ uniqueID: "tick_ada" }, details, 150);
    release();
    await Promise.all([given, named]);
    const tickets = demo.office.tickets.list();
    expect(tickets.map(({ NAME, ITEMS }) => [NAME, ...namesOf(ITEMS)])).toEqual([
      ["Ada", croissant.NAME, "Pre-Authorized Tip"],
    ]);
    expect(getState().cart).toMatchObject({ ticket: tickets[0]!.UNIQUE_ID });
    expect(croissantsMade()).toBe(1);
  },
);

test("a customer who is named while the kitchen's ticket is being made gets no second one", async () => {
  const { actions } = openRegisterAtKitchen();
  const release = demo.faults.add({ kind: "hold", method: "POST", path: "tickets", count: 1 });
  const given = actions.putCartLine(exampleLine(croissant));
  await until(() => demo.office.tickets.list().length > 0);
  actions.patchTicket({ NAME: "Ada" });
  await actions.fireTicket();
  release();
  await given;
  await allAnswered();
  expect(demo.office.tickets.list().map(({ NAME }) => NAME)).toEqual(["Ada"]);
  expect(croissantsMade()).toBe(1);
});

test("tax that was switched off before the first item stays off on its ticket", async () => {
  const { actions, getState } = openRegisterAtKitchen();
  await actions.toggleCartTax();
  const release = demo.faults.add({ kind: "hold", method: "PATCH", path: "tickets/tax/status", count: 1 });
  const given = actions.putCartLine(exampleLine(croissant));
  await until(() => getState().cart.ticket !== null);
  expect(actions.fetchCartCharge().tax).toBe(0);
  release();
  await given;
  await actions.chargeCart();
  expect(actions.fetchTax()).toBe(0);
});
