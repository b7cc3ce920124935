import { systemAlert } from "@/platform/alert";
import { fetchTicketDiscount } from "@/pricing/lines";
import { events } from "@/realtime/events";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { type LineItem, TAX_STATUSES, type TicketRecord } from "@/records/tickets";
import { saveUnsaved } from "@/store/actions/tickets/putLines";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { latte, bagel, cookie } = exampleProducts;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const namesOf = (lines: { NAME: string }[]) => lines.map(({ NAME }) => NAME);
const stored = ({ ID }: TicketRecord) => demo.office.tickets.get(ID)!;

/** A register whose cart has added a bagel to Ada's latte, which nobody else knows of. */
async function editTicket(options: Parameters<typeof openRegister>[1] = {}) {
  const ITEMS = [exampleLine(latte)];
  const { data } = await demo.ask("POST", "tickets", { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS, DISCOUNTS: [] });
  const ticket: TicketRecord = data;
  const register = openRegister(demo, options);
  await register.actions.loadTicketData();
  register.actions.openTicket(ticket);
  register.actions.putCartLine(exampleLine(bagel));
  return { ...register, ticket };
}

test.each([true, false])("a saved ticket frees the cart at once (to the kitchen: %s)", async (isForKitchen) => {
  const { actions, getState, ticket } = await editTicket();
  const saved = actions.saveCartTicket({ isForKitchen });
  expect(getState().cart).toMatchObject({ ticket: null, items: [], discounts: [] });
  await saved;
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME]);
  expect(stored(ticket).ITEMS.every(({ BATCH_ID }) => BATCH_ID !== null)).toBe(isForKitchen);

  // Opened again, it has no line twice, whatever comes from the back office.
  await allAnswered();
  actions.openTicket(ticket);
  actions.putCartLine(exampleLine(cookie));
  await actions.loadTicketData();
  expect(namesOf(actions.fetchCartItems())).toEqual(["Latte", bagel.NAME, cookie.NAME]);
});

test("a save adds to the ticket as it is by now, also when this register has missed a change", async () => {
  const { actions, ticket } = await editTicket();
  await demo.ask("POST", `tickets/${ticket.ID}/items`, { ITEMS: [exampleLine(bagel), exampleLine(cookie)] });
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  await demo.ask("POST", `tickets/${ticket.ID}/items`, { ITEMS: [exampleLine(latte)] }); // at the same moment
  reading();
  await saved;
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME, cookie.NAME, "Latte", bagel.NAME]);
});

test("what a save has found on the ticket is neither taken off by the next one nor missing in the charge", async () => {
  const { actions, getState, ticket } = await editTicket();
  await demo.ask("POST", `tickets/${ticket.ID}/items`, { ITEMS: [exampleLine(cookie)] });
  demo.faults.add({ kind: "unreachable", method: "GET", path: "tickets/*", skip: 1 }); // the save's own read gets through
  await actions.saveCartTicket({ isForKitchen: false });
  await allAnswered();
  demo.faults.clear();
  actions.openTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  const [first] = actions.fetchCartItems();
  actions.putCartLine({ ...first!, NOTES: "Hot" }); // which sends the whole list
  await actions.chargeCart();
  const goods = ["Latte", bagel.NAME, cookie.NAME];
  expect(namesOf(stored(ticket).ITEMS)).toEqual(goods);
  expect(namesOf(getState().ticket.items)).toEqual(goods);
});

test("what a cart keeps as a new sale isn't added to the ticket that was paid elsewhere, too", async () => {
  const { actions, ticket } = await editTicket();
  const details = { NAME: "Ada", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
  const SOURCES = [{ TYPE: "CASH", AMOUNT: ticket.PAYMENT_INTENT.TOTAL, CONTENT: ticket.PAYMENT_INTENT.TOTAL }];
  await demo.ask("POST", `tickets/${ticket.ID}/process`, { SOURCES });
  await expect(actions.changeSavedTicket(ticket.UNIQUE_ID, details)).rejects.toEqual({ error: "TICKET_CLOSED" });
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte"]);
});

const TOO_LATE = ["Ticket Processed on Another Device", "Ada was paid before this could be changed: Latte."];

test("a save that is refused before the news of the payment has come adds to the ticket, and keeps nothing of it", async () => {
  const { actions, getState, ticket } = await editTicket();
  actions.removeCartLine(actions.fetchCartItems()[0]!);
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: true });
  await until(() => demo.faults.list().length === 0);
  const SOURCES = [{ TYPE: "CASH", AMOUNT: ticket.PAYMENT_INTENT.TOTAL, CONTENT: ticket.PAYMENT_INTENT.TOTAL }];
  await demo.ask("POST", `tickets/${ticket.ID}/process`, { SOURCES });
  reading();
  await saved;
  expect([getState().cart.ticket, namesOf(actions.fetchCartItems())]).toEqual([null, []]);
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME]);
  expect(jest.mocked(systemAlert).mock.lastCall).toEqual(TOO_LATE);
});

test.each([
  { change: "one more", QUANTITY: 2 },
  { change: "none", QUANTITY: 0 },
])("who saves $change of what was paid meanwhile reads that it came too late", async ({ QUANTITY }) => {
  const { actions, ticket } = await editTicket();
  const [first] = actions.fetchCartItems();
  if (QUANTITY > 0) actions.putCartLine({ ...first!, QUANTITY });
  else actions.removeCartLine(first!);
  const SOURCES = [{ TYPE: "CASH", AMOUNT: ticket.PAYMENT_INTENT.TOTAL, CONTENT: ticket.PAYMENT_INTENT.TOTAL }];
  await demo.ask("POST", `tickets/${ticket.ID}/process`, { SOURCES });
  await actions.saveCartTicket({ isForKitchen: false });
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME]);
  expect(jest.mocked(systemAlert).mock.lastCall).toEqual(TOO_LATE);
});

test("a ticket that was deleted unheard is gone with a save, which fails", async () => {
  const { actions, getState, ticket } = await editTicket();
  await demo.ask("DELETE", `tickets/${ticket.UNIQUE_ID}`);
  await expect(actions.saveCartTicket({ isForKitchen: false })).rejects.toMatchObject({ success: false });
  expect([getState().cart, actions.fetchTicket(ticket.UNIQUE_ID)]).toMatchObject([{ ticket: null, items: [] }, null]);
});

test("a ticket that was merged unheard leaves the cart with a save, and only what was new in it goes along", async () => {
  const { actions, getState, ticket } = await editTicket();
  const other = { NAME: "Ben", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(cookie)], DISCOUNTS: [] };
  const { data: heir } = await demo.ask("POST", "tickets", other);
  const ITEMS = [...heir.ITEMS, ...stored(ticket).ITEMS];
  const body = { ITEMS, DISCOUNTS: [], MERGED_TICKET: ticket.UNIQUE_ID };
  await demo.ask("POST", `tickets/${heir.UNIQUE_ID}/merge`, body);
  await actions.saveCartTicket({ isForKitchen: false });
  expect([getState().cart.ticket, actions.fetchCartItems()]).toEqual([null, []]);
  await until(() => stored(heir).ITEMS.length === 3);
  expect(namesOf(stored(heir).ITEMS)).toEqual([cookie.NAME, "Latte", bagel.NAME]);
});

/** Another register merges the ticket into Ben's while this one reads it for its save. `reading` lets that go on. */
async function mergeWhileSaving({ actions, dispatch, ticket }: Awaited<ReturnType<typeof editTicket>>) {
  const order = { NAME: "Ben", TICKET_TYPE_ID: 1 };
  const { data: heir } = await demo.ask("POST", "tickets", { ...order, ITEMS: [], DISCOUNTS: [] });
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  const body = { ITEMS: stored(ticket).ITEMS, DISCOUNTS: [], MERGED_TICKET: ticket.UNIQUE_ID };
  await demo.ask("POST", `tickets/${heir.UNIQUE_ID}/merge`, body);
  dispatch(events.TICKET_UPDATE(stored(heir)));
  dispatch(events.DELETE_TICKET(ticket.UNIQUE_ID));
  return { heir: heir as TicketRecord, reading, saved };
}

test("what is new in a ticket goes along once with a merge, though its other items were taken off", async () => {
  const register = await editTicket();
  const { actions } = register;
  actions.removeCartLine(actions.fetchCartItems()[0]!);
  const { heir, reading, saved } = await mergeWhileSaving(register);
  demo.faults.add({ kind: "unreachable", method: "GET", path: "tickets/completed*", count: 1 });
  reading();
  await saved.catch(ignore);
  await allAnswered();
  demo.faults.clear();
  expect([namesOf(stored(heir).ITEMS), actions.fetchCartItems()]).toEqual([[bagel.NAME], []]);
});

test("what went along with a merge and was taken off there doesn't come back with the end of an earlier save", async () => {
  const register = await editTicket();
  const { actions, dispatch } = register;
  const { heir, reading, saved } = await mergeWhileSaving(register);
  await until(() => stored(heir).ITEMS.length === 2);
  dispatch(events.TICKET_UPDATE(stored(heir)));
  actions.openTicket(actions.fetchTicket(heir.UNIQUE_ID)!);
  actions.removeCartLine(actions.fetchCartItems().find(({ NAME }) => NAME === bagel.NAME)!);
  await actions.saveCartTicket({ isForKitchen: false });
  reading();
  await saved;
  await allAnswered();
  expect(namesOf(stored(heir).ITEMS)).toEqual(["Latte"]);
});

test("what was changed and saved while the open tickets were read has nothing unsaved when they come", async () => {
  const { actions, dispatch, ticket } = await editTicket();
  const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets", count: 1 });
  const loaded = actions.loadTicketData();
  await until(() => demo.faults.list().length === 0);
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 2 });
  await actions.saveCartTicket({ isForKitchen: true });
  dispatch(events.TICKET_UPDATE(stored(ticket)));
  reading();
  await loaded;
  expect(actions.fetchTicket(ticket.UNIQUE_ID)).toMatchObject({ ITEMS: [{ QUANTITY: 2 }, {}], savedItems: undefined });
});

test.each([
  { before: "while it was saved", isAnswered: false },
  { before: "after its save was refused", isAnswered: true },
])("what was added to an order that is paid elsewhere $before is made once", async ({ isAnswered }) => {
  const { actions, dispatch, getState, ticket } = await editTicket();
  const pay = async () => {
    const SOURCES = [{ TYPE: "CASH", AMOUNT: ticket.PAYMENT_INTENT.TOTAL, CONTENT: ticket.PAYMENT_INTENT.TOTAL }];
    await demo.ask("POST", `tickets/${ticket.ID}/process`, { SOURCES });
    dispatch(events.TICKET_PROCESSED(stored(ticket)));
  };
  if (isAnswered) {
    demo.faults.add({ kind: "refuse", method: "POST", path: "tickets/*/items", count: 1 });
    const saved = actions.saveCartTicket({ isForKitchen: false });
    actions.addCartLine(exampleLine(cookie));
    await expect(saved).rejects.toBeDefined();
    await pay();
  } else {
    const reading = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
    const saved = actions.saveCartTicket({ isForKitchen: false });
    await until(() => demo.faults.list().length === 0);
    await pay();
    demo.faults.add({ kind: "lose", method: "POST", path: "tickets/*/items", count: 1 }); // it gets through
    demo.faults.add({ kind: "unreachable", method: "GET", path: "tickets/*", count: 1 });
    reading();
    await expect(saved).rejects.toBeDefined();
    await until(() => demo.faults.list().length === 0);
    await until(() => getState().tickets.unsaved.length === 0);
  }
  await until(() => stored(ticket).ITEMS.length === 2);
  await allAnswered();
  const inCart = isAnswered ? [cookie.NAME] : [];
  expect([namesOf(stored(ticket).ITEMS), namesOf(actions.fetchCartItems())]).toEqual([["Latte", bagel.NAME], inCart]);
});

test("what was saved and then split off elsewhere is not added again, although this register has heard of neither", async () => {
  const { actions, ticket } = await editTicket();
  await actions.saveCartTicket({ isForKitchen: true });
  await allAnswered();
  const [first, second] = stored(ticket).ITEMS;
  const TICKETS = [first, second].map((line) => ({ items: [line], discounts: [] }));
  await demo.ask("POST", `tickets/${ticket.ID}/split`, { TICKETS });
  await actions.loadTicketData();
  expect(namesOf(actions.fetchTicket(ticket.UNIQUE_ID)!.ITEMS)).toEqual(["Latte"]);
});

test("what got there without an answer, and was split off elsewhere since, is not added again", async () => {
  const { actions, ticket } = await editTicket();
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets/*/items", count: 1 });
  await expect(actions.saveCartTicket({ isForKitchen: false })).rejects.toBeDefined();
  const [first, second] = stored(ticket).ITEMS;
  const TICKETS = [first, second].map((line) => ({ items: [line], discounts: [] }));
  await demo.ask("POST", `tickets/${ticket.ID}/split`, { TICKETS });
  await actions.loadTicketData();
  actions.openTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  actions.putCartLine(exampleLine(cookie));
  await actions.saveCartTicket({ isForKitchen: false });
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", cookie.NAME]);
});

test("after a refused save the order keeps its changes, and leaves the cart to the next sale", async () => {
  const { actions, getState, ticket } = await editTicket();
  demo.faults.add({ kind: "refuse", method: "POST", path: "tickets/*/items", count: 1 });
  await expect(actions.saveCartTicket({ isForKitchen: true })).rejects.toBeDefined();
  expect(getState()).toMatchObject({ cart: { ticket: null, items: [] }, tickets: { unsaved: [] } });

  actions.chooseSavedTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  await actions.saveCartTicket({ isForKitchen: true });
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME]);
});

test("what was changed in an outage is saved and sent by itself, also where another order was chosen", async () => {
  const { actions, getState, ticket } = await editTicket();
  const restore = demo.faults.add({ kind: "unreachable", path: "tickets*" });
  await expect(actions.saveCartTicket({ isForKitchen: true })).rejects.toBeInstanceOf(Error);
  expect(getState().cart).toMatchObject({ ticket: null, items: [] });
  actions.chooseSavedTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  actions.addCartLine(exampleLine(cookie));
  actions.chooseSavedTicket(exampleTicket({ NAME: "Ben" }));
  restore();
  await until(() => getState().tickets.unsaved.length === 0);
  const { ITEMS } = stored(ticket);
  expect([namesOf(ITEMS), ITEMS.every(({ BATCH_ID }) => BATCH_ID)]).toEqual([["Latte", bagel.NAME, cookie.NAME], true]);
});

test("what the back office refuses after an outage is told, with the way to the order", async () => {
  const { actions, getState, ticket } = await editTicket();
  await actions.saveCartTicket({ isForKitchen: false });
  await allAnswered();
  actions.openTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  actions.removeCartLine(actions.fetchCartItems()[0]!);
  const restore = demo.faults.add({ kind: "unreachable", path: "tickets*" });
  await expect(actions.saveCartTicket({ isForKitchen: false })).rejects.toBeDefined();
  restore();
  demo.faults.add({ kind: "refuse", method: "DELETE", path: "tickets/*/items/*", count: 1 });
  await until(() => getState().tickets.unsaved.length === 0);
  expect(systemAlert).toHaveBeenLastCalledWith("Ada Was Not Saved", expect.stringContaining('"Saved tickets"'));
});

test("an order that was only looked at leaves the cart in an outage without a word", async () => {
  const { actions, getState, ticket } = await editTicket();
  await actions.saveCartTicket({ isForKitchen: true });
  await actions.loadTicketData();
  actions.openTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  const restore = demo.faults.add({ kind: "unreachable", path: "tickets*" });
  await actions.saveCartTicket({ isForKitchen: true });
  restore();
  expect(getState().cart.ticket).toBeNull();
});

test.each(["0", "1"])(
  "an order gets what was added last when one of the transactions takes its place (FIRE_ON_ADD_ITEM: %s)",
  async (FIRE_ON_ADD_ITEM) => {
    const { actions, ticket } = await editTicket({ deviceSettings: { FIRE_ON_ADD_ITEM } });
    await allAnswered();
    const order = { NAME: "Ben", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(latte)], DISCOUNTS: [] };
    const { data: other } = await demo.ask("POST", "tickets", order);
    if (FIRE_ON_ADD_ITEM === "1") demo.faults.add({ kind: "unreachable", path: "tickets/*", count: 1 });
    actions.putCartLine(exampleLine(cookie));
    actions.resumeTicket(other);
    await allAnswered();
    expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME, cookie.NAME]);
    expect(stored(ticket).ITEMS.at(-1)!.BATCH_ID !== null).toBe(FIRE_ON_ADD_ITEM === "1");
  },
);

test("where the kitchen gets every change at once, saving sends nothing twice", async () => {
  const { actions, ticket } = await editTicket({ deviceSettings: { FIRE_ON_ADD_ITEM: "1" } });
  await actions.saveCartTicket({ isForKitchen: true });
  await allAnswered();
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte", bagel.NAME]);
  expect(stored(ticket).BATCHES).toHaveLength(1);
});

test("charging takes a ticket into checkout, although the line is bad or the ticket has yet to arrive", async () => {
  const { actions, getState, ticket } = await editTicket();
  demo.faults.add({ kind: "refuse", method: "POST", path: "tickets/*/items", count: 1 });
  expect(await actions.chargeCart()).toBe(true);
  expect(getState().ticket).toMatchObject({ id: ticket.ID, name: "Ada", items: [{}, { TICKET_ID: ticket.ID }] });

  const other = openRegister(demo);
  other.actions.updateCartTicket(ticket.UNIQUE_ID);
  other.actions.addCartLine(exampleLine(cookie));
  await other.actions.chargeCart();
  expect(other.getState().ticket).toMatchObject({ id: ticket.ID, items: [{ NAME: cookie.NAME }] });
});

test("a customer who is charged waits five seconds for the last changes to be saved, not for a dead line", async () => {
  const { actions, getState } = await editTicket();
  const answer = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/items", count: 1 });
  const { setTimeout } = globalThis;
  const hurry = (work: () => void, ms?: number) => setTimeout(work, ms === 5000 ? 20 : ms);
  jest.spyOn(globalThis, "setTimeout").mockImplementation(hurry as typeof setTimeout);
  const isOpen = await Promise.race([actions.chargeCart(), asyncTimeout(30_000)]);
  jest.restoreAllMocks();
  expect([isOpen, namesOf(getState().ticket.items)]).toEqual([true, ["Latte", bagel.NAME]]);
  answer();
  await allAnswered();
});

test("a ticket that is paid elsewhere while it is being charged doesn't get into checkout", async () => {
  const { actions, getState } = await editTicket();
  const charged = actions.chargeCart();
  actions.freeCart();
  expect(await charged).toBe(false);
  expect(getState().ticket.id).toBeNull();
});

test("a discount without goods isn't charged: its payment would be refused", async () => {
  const { actions, getState } = openRegister(demo);
  actions.addTicketDiscount(fetchTicketDiscount({ discount: { ID: 5, TYPE: 1, CONTENT: 50 } }));
  expect([await actions.chargeCart(), getState().ticket.uniqueID]).toEqual([false, null]);
});

test("a ticket that was voided elsewhere leaves the cart instead of being charged", async () => {
  const { actions, getState, dispatch, ticket } = await editTicket();
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}/void`, {});
  dispatch(events.TICKET_UPDATE(stored(ticket)!));
  expect(await actions.chargeCart()).toBe(false);
  expect([getState().ticket.id, getState().cart.ticket, getState().cart.items]).toEqual([null, null, []]);
});

test("deleting the order empties the cart; where the back office refuses, the order stays among the others", async () => {
  const { actions, getState, ticket } = await editTicket();
  demo.faults.add({ kind: "refuse", method: "DELETE", path: "tickets/*", count: 1 });
  await expect(actions.clearCart()).rejects.toBeDefined();
  expect(getState().cart).toMatchObject({ ticket: null, items: [] });
  actions.openTicket(actions.fetchTicket(ticket.UNIQUE_ID)!);
  await actions.clearCart();
  expect([getState().cart.ticket, getState().cart.items, stored(ticket)]).toEqual([null, [], undefined]);
});

test.each([
  { work: "clearCart", kind: "hold", path: "tickets/*" },
  { work: "clearCart", kind: "refuse", path: "tickets/*" },
  { work: "closeCartTicket", kind: "refuse", path: "tickets/*/close" },
] as const)("what is rung up before the answer to $work stays (fault: $kind)", async ({ work, ...fault }) => {
  const { actions, getState } = await editTicket();
  demo.faults.add({ ...fault, count: 1, delay: 20 });
  const isDone = actions[work]().then(
    () => true,
    () => false,
  );
  actions.addCartLine(exampleLine(cookie));
  expect(await isDone).toBe(fault.kind === "hold");
  expect(getState().cart).toMatchObject({ ticket: null, items: [{ NAME: cookie.NAME }] });
});

test.each([
  { work: "clearCart", tell: (id: string) => events.DELETE_TICKET(id) },
  { work: "closeCartTicket", tell: (id: string) => events.TICKET_CLOSED({ TICKET: id }) },
] as const)("$work needs no answer once its event has come", async ({ work, tell }) => {
  const { actions, dispatch, getState, ticket } = await editTicket();
  const repair = demo.faults.add({ kind: "unreachable", path: "tickets/*" });
  const done = actions[work]();
  dispatch(tell(ticket.UNIQUE_ID));
  await done.finally(repair);
  expect(getState().cart).toMatchObject({ ticket: null, items: [] });
});

test("an order is closed only once what was taken off it again isn't to pay there", async () => {
  const { actions, dispatch, ticket } = await editTicket();
  const hold = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/items", count: 1 });
  const saved = actions.uploadCartTicket();
  await until(() => actions.fetchCartTicket()?.sent);
  const [, added] = actions.fetchCartItems();
  actions.removeCartLine(added!).catch(ignore);
  dispatch(events.TICKET_UPDATE({ ...ticket, NOTES: "Hurry" })); // older than what is on its way
  const closed = actions.closeCartTicket().catch(ignore);
  hold();
  await Promise.all([saved, closed]);
  expect(namesOf(stored(ticket).ITEMS)).toEqual(["Latte"]);
});

test("the tax switch of an open ticket reaches the back office and the amount to charge", async () => {
  const { actions, ticket } = await editTicket();
  const taxed = actions.fetchCartCharge();
  await actions.toggleCartTax();
  expect(stored(ticket).PAYMENT_INTENT.TAX_STATUS).toBe(TAX_STATUSES.OFF);
  expect(actions.fetchCartCharge()).toEqual({ total: taxed.total - taxed.tax, tax: 0 });
  await actions.toggleCartTax();
  expect(actions.fetchCartCharge()).toEqual(taxed);
});

const SLOW_WORK = [
  { work: "clearCart", method: "DELETE", path: "tickets/*" },
  { work: "toggleCartTax", method: "PATCH", path: "tickets/tax/status" },
] as const;

test.each(SLOW_WORK)("a late answer to $work leaves the next sale alone", async ({ work, ...request }) => {
  const { actions, getState } = await editTicket();
  demo.faults.add({ kind: "hold", ...request, count: 1, delay: 20 });
  const done = actions[work]();
  actions.freeCart();
  actions.addCartLine(exampleLine(cookie));
  await done;
  expect(getState().cart).toMatchObject({ tax: true, items: [{ NAME: cookie.NAME }] });
});

test.each(SLOW_WORK)("$work is no failure when only its answer is lost", async ({ work, ...request }) => {
  const { actions } = await editTicket();
  demo.faults.add({ kind: "lose", ...request, count: 1 });
  await actions[work]();
  expect(actions.fetchCartCharge().tax).toBe(0);
});

test("the tax switch follows another device's, so that it agrees with the amount to charge", async () => {
  const { actions, dispatch, getState, ticket } = await editTicket();
  dispatch(events.UPDATE_TICKET_TAX({ TICKET: ticket.UNIQUE_ID, TAX_STATUS: TAX_STATUSES.OFF }));
  expect([getState().cart.tax, actions.fetchCartCharge().tax]).toEqual([false, 0]);
});

const { forHere, wholesale } = exampleOrderTypes;
const { ON, OFF, USE_ORDER_TYPE } = TAX_STATUSES;
const always: LineItem = exampleLine({ ...cookie, TAX_OVERRIDE: 1 });

test.each([
  { status: ON, type: wholesale, taxed: [true, true] },
  { status: OFF, type: forHere, taxed: [false, false] },
  { status: USE_ORDER_TYPE, type: forHere, taxed: [true, true] },
  { status: USE_ORDER_TYPE, type: wholesale, taxed: [false, true] }, // but for what is always taxed
])("what an open ticket costs: tax status $status, $type.NAME", async ({ status, type, taxed }) => {
  const { actions, ticket } = await editTicket();
  const ITEMS = [exampleLine(latte), always, exampleLine(bagel, { DATE_PAYED: 1 })];
  const PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, TAX_STATUS: status };
  actions.updateTicketPayload(ticket.UNIQUE_ID, { ITEMS, PAYMENT_INTENT, TICKET_TYPE_ID: type.ID });
  actions.openTicket(actions.fetchCartTicket()!);
  const tax = ITEMS.reduce((sum, line, at) => sum + (taxed[at] ? line.AMOUNT_TAX : 0), 0);
  expect(actions.fetchCartCharge()).toEqual({ tax, total: ITEMS[0]!.AMOUNT + always.AMOUNT + tax });
});

test("what was sent in an outage goes along with a merge that the register hears of only after it tried again", async () => {
  const { actions, dispatch, ticket } = await editTicket();
  const restore = demo.faults.add({ kind: "unreachable", path: "tickets*" });
  await expect(actions.saveCartTicket({ isForKitchen: true })).rejects.toBeDefined();
  restore();
  const order = { NAME: "Bob", TICKET_TYPE_ID: 1, ITEMS: [exampleLine(latte)], DISCOUNTS: [] };
  const { data: bob } = await demo.ask("POST", "tickets", order);
  const whole = { ITEMS: [...bob.ITEMS, ...ticket.ITEMS], DISCOUNTS: [], MERGED_TICKET: ticket.UNIQUE_ID };
  await demo.ask("POST", `tickets/${bob.ID}/merge`, whole);
  dispatch(saveUnsaved());
  await allAnswered();
  await actions.loadTicketData();
  await until(() => stored(bob).ITEMS.some(({ NAME, BATCH_ID }) => NAME === bagel.NAME && BATCH_ID));
});
