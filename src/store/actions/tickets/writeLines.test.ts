import { systemAlert } from "@/platform/alert";
import { updateCartItem } from "@/pricing/cart";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { updateTicket, updateTicketLineItems } from "@/store/slices/tickets";
import { type TicketsChange, ticketLoads } from "@/store/ticketLoads";
import { asTold } from "../../../../demo/office/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import { followLines } from "./putLines";
import { readTicket } from "./writeLines";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

// Two registers at one order. The events of the back office are told by hand, in their order.

const { latte, cookie, bagel } = exampleProducts;

let demo: Demo;
let ticket: TicketRecord;
beforeEach(async () => {
  jest.mocked(systemAlert).mockClear();
  demo = await startDemo();
  ticket = demo.office.tickets.put(exampleTicket({ ITEMS: [exampleLine(latte), exampleLine(cookie)] }));
});
afterEach(async () => {
  await allAnswered(); // what is still to be written would reach the next test's ticket
  await demo.close();
});

const stored = () => asTold(demo.office.tickets.get(ticket.ID)!);
const goods = () => stored().ITEMS.map(({ QUANTITY, NAME }) => `${QUANTITY} ${NAME}`);
const saveAll = (lines: LineItem[]) => {
  const { items: ITEMS } = updateCartItem({ items: lines.map((line) => ({ ...line })), discounts: [] });
  return demo.ask("PUT", `tickets/${ticket.ID}/items/discounts`, { ITEMS, DISCOUNTS: [] });
};

async function editing() {
  const register = openRegister(demo);
  await register.actions.loadTicketData();
  const tell = (news: TicketRecord) => register.dispatch(followLines(updateTicket(news)));
  const open = () => register.actions.chooseSavedTicket(register.actions.fetchTicket(ticket.UNIQUE_ID)!);
  open();
  return { ...register, tell, open };
}

test.each([
  { becomes: "is put back" },
  { becomes: "is put back, also when its reply was lost", isLost: true },
  { becomes: "stays as its own cashier has changed it since", here: 1 },
])("what the whole list of a save has undone $becomes", async ({ here, isLost = false }) => {
  const { actions, tell, open } = await editing();
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 2 });
  const read = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  const [first, second] = stored().ITEMS as [LineItem, LineItem];
  await saveAll([first, { ...second, QUANTITY: 3 }, exampleLine(bagel)]);
  const undone = stored();
  if (isLost) demo.faults.add({ kind: "lose", method: "PUT", path: "tickets/*", count: 1 });
  read();
  expect(
    await saved.then(
      () => false,
      () => true,
    ),
  ).toBe(isLost);
  await allAnswered();
  expect(goods()).toEqual(["2 Latte", `1 ${cookie.NAME}`]);

  const ours = stored();
  tell(undone);
  open();
  if (here) actions.putCartLine({ ...actions.fetchCartItems()[1]!, QUANTITY: here });
  tell(ours);
  await until(() => goods().length === 3);
  await allAnswered();
  expect(goods().sort()).toEqual([`1 ${bagel.NAME}`, "2 Latte", `${here ?? 3} ${cookie.NAME}`].sort());
});

test("a quantity that its cashier changes back at once stays so", async () => {
  const { actions, tell, open } = await editing();
  for (const QUANTITY of [2, 1]) {
    open();
    actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY });
    await actions.saveCartTicket({ isForKitchen: false });
    tell(stored());
  }
  await allAnswered();
  expect(goods()[0]).toBe("1 Latte");
});

test("a change back counts, though another register had made the first one at the same moment", async () => {
  const { actions, tell, open } = await editing();
  const [first, second] = stored().ITEMS as [LineItem, LineItem];
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 3 });
  const before = stored();
  await saveAll([{ ...first, QUANTITY: 3 }, second]);
  const same = stored();
  const [read, readAgain] = [1, 1].map((count) =>
    demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count }),
  ) as [() => void, () => void];
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 1);
  tell({ ...before, ITEMS: [...before.ITEMS] }); // an event that was late
  read();
  await saved;
  open();
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 1 });
  tell(same);
  readAgain();
  await actions.saveCartTicket({ isForKitchen: false });
  expect(goods()).toEqual(["1 Latte", `1 ${cookie.NAME}`]);
});

test("who has changed an item that was split off, and paid at once, reads that it came too late", async () => {
  const { actions, tell } = await editing();
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 2 });
  const [first, second] = stored().ITEMS as [LineItem, LineItem];
  const TICKETS = [second, first].map((line) => ({ items: [line], discounts: [] }));
  const { data } = await demo.ask("POST", `tickets/${ticket.ID}/split`, { TICKETS });
  const part: TicketRecord = data.find(({ ID }: TicketRecord) => ID !== ticket.ID);
  const SOURCES = [{ TYPE: "CASH", AMOUNT: first.TOTAL, CONTENT: first.TOTAL }];
  await demo.ask("POST", `tickets/${part.ID}/process`, { SOURCES });
  tell(stored());
  tell(part);
  await until(() => jest.mocked(systemAlert).mock.calls.length > 0);
  expect(jest.mocked(systemAlert).mock.lastCall![1]).toMatch("could be changed: Latte");
});

test("what another register adds while a save reads the order is on it in the end", async () => {
  const { actions, tell } = await editing();
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 2 });
  const read = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  await saveAll([...stored().ITEMS, exampleLine(bagel)]);
  tell(stored());
  read();
  await saved;
  tell(stored());
  await until(() => goods().length === 3);
  expect(goods()).toEqual(["2 Latte", `1 ${cookie.NAME}`, `1 ${bagel.NAME}`]);
});

test("what was taken off stays off when the list of a slower register brings it back, and another one once more", async () => {
  const sent = exampleLine(latte); // its number there will be another
  await saveAll([sent, exampleLine(cookie)]);
  const { actions, tell } = await editing();
  const before = stored().ITEMS;
  actions.removeCartLine(actions.fetchCartItems()[0]!);
  await actions.saveCartTicket({ isForKitchen: false });
  tell(stored());
  await saveAll(before);
  const first = stored();
  await saveAll([...first.ITEMS, sent]);
  expect(goods()).toHaveLength(3);
  tell(first);
  tell(stored());
  await until(() => goods().join() === `1 ${cookie.NAME}`);
});

test("what is taken off before the answer to its addition stays off, too", async () => {
  const { actions, tell } = await editing();
  const answer = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/items", count: 1 });
  actions.addCartLine(exampleLine(bagel));
  const added = actions.uploadCartTicket();
  await until(() => demo.faults.list().length === 0);
  const [, , line] = stored().ITEMS;
  actions.removeCartLine(actions.fetchCartItems()[2]!);
  const removed = actions.saveCartTicket({ isForKitchen: false });
  tell(stored());
  answer();
  await Promise.all([added, removed]);
  expect(goods()).toHaveLength(2);
  tell(stored());
  expect(systemAlert).not.toHaveBeenCalled(); // nobody else was at it
  await saveAll([...stored().ITEMS, line!]);
  tell(stored());
  await until(() => goods().length === 2);
});

test("what is taken off while the news of its addition comes line by line stays off", async () => {
  const { actions, tell, open } = await editing();
  const { ITEMS: before } = stored();
  actions.addCartLine(exampleLine(bagel));
  actions.addCartLine(exampleLine(exampleProducts.croissant));
  await actions.saveCartTicket({ isForKitchen: false });
  open();
  actions.removeCartLine(actions.fetchCartItems().find(({ NAME }) => NAME === bagel.NAME)!);
  const added = stored();
  tell({ ...added, ITEMS: added.ITEMS.slice(0, before.length + 1) });
  tell(added);
  await actions.saveCartTicket({ isForKitchen: false });
  expect(goods()).toEqual(["1 Latte", `1 ${cookie.NAME}`, `1 ${exampleProducts.croissant.NAME}`]);
});

test("what another register takes off while a whole list is on its way goes again, and the cashier reads of it", async () => {
  const { actions, tell } = await editing();
  actions.putCartLine({ ...actions.fetchCartItems()[0]!, QUANTITY: 2 });
  const read = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  await saveAll(stored().ITEMS.slice(0, 1));
  const without = stored();
  read();
  await saved;
  const ours = stored();
  expect(goods()).toHaveLength(2);
  tell(without);
  tell(ours);
  expect(jest.mocked(systemAlert).mock.lastCall![1]).toMatch(`Taken off there: ${cookie.NAME}.`);
  await until(() => goods().join() === "2 Latte");
});

test("what has been split off before its addition is answered doesn't show in both places", async () => {
  const { actions, getState, tell } = await editing();
  const answer = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/items", count: 1 });
  actions.addCartLine(exampleLine(bagel));
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  tell(stored());
  await saveAll(stored().ITEMS.slice(0, 2));
  tell(stored());
  answer();
  await saved;
  expect(getState().tickets.data[0]!.ITEMS).toHaveLength(2);
});

test("an addition brings nothing back that another register takes off meanwhile", async () => {
  const { actions, tell } = await editing();
  const answer = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/items", count: 1 });
  actions.addCartLine(exampleLine(bagel));
  const saved = actions.saveCartTicket({ isForKitchen: false });
  await until(() => demo.faults.list().length === 0);
  const own = stored().ITEMS;
  for (const others of [[exampleLine(latte)], []]) {
    await saveAll([...own, ...others]);
    tell(stored());
  }
  answer();
  await saved;
  await allAnswered();
  expect(goods()).toHaveLength(3);
});

test("what was saved while the open tickets were read shows, though they were read after it, and an event was not", async () => {
  const { actions, getState, tell } = await editing();
  const older = stored();
  actions.addCartLine(exampleLine(bagel));
  const changes: TicketsChange[] = [];
  ticketLoads(getState).add(changes);
  tell(older);
  await actions.saveCartTicket({ isForKitchen: false });
  tell(stored());
  const [loaded] = changes.reduce<TicketRecord[]>((tickets, change) => change(tickets), [stored()]);
  expect(loaded!.ITEMS.map(({ NAME }) => NAME)).toContain(bagel.NAME);
});

test("what the kitchen has told outlasts a slow reading, also where nobody tells by which name a line was sent", async () => {
  await demo.close();
  demo = await startDemo({ isPlain: true });
  demo.office.tickets.put(ticket);
  const { actions, getState, dispatch, tell } = await editing();
  actions.addCartLine(exampleLine(bagel));
  await actions.saveCartTicket({ isForKitchen: false });
  const read = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const reading = dispatch(readTicket(ticket.UNIQUE_ID));
  await until(() => demo.faults.list().length === 0);
  tell(stored());
  const { ID } = stored().ITEMS.at(-1)!;
  const made = { DATE_COMPLETED: 1 };
  dispatch(updateTicketLineItems(ticket.UNIQUE_ID, [ID], made));
  const ITEMS = stored().ITEMS.map((line) => (line.ID === ID ? { ...line, ...made } : line));
  demo.office.tickets.put({ ...stored(), ITEMS });
  read();
  await reading;
  expect(getState().tickets.data[0]!.ITEMS.at(-1)).toMatchObject({ ID, ...made });
});
