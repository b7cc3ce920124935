import { updateCartItem } from "@/pricing/cart";
import { exampleEmployees } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { updateSocketConnected } from "@/store/slices/hardware";
import { updateTicket } from "@/store/slices/tickets";
import { ignore } from "@/values/ignore";
import type { Fault } from "../../../../demo/faults";
import { asTold } from "../../../../demo/office/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import { flushTicket } from "./openTickets";
import { followLines } from "./putLines";

// No events reach these registers: all they know comes with the replies.

const { latte, espresso, bagel, cookie, mug } = exampleProducts;

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

const flat = (AMOUNT: number): TicketDiscount => ({
  DISCOUNT_ID: 4,
  PROMOTION_ID: null,
  REDEEM_RULE_ID: null,
  IS_TICKET_DISCOUNT: 1,
  PERCENT_AMOUNT: null,
  AMOUNT,
  AMOUNT_ADJUSTED: 0,
  MAX_VALUE: null,
  DATE_PAYED: null,
});

/** One that the kitchen has. */
function order(NAME: string, lines: LineItem[], given: TicketDiscount[] = []) {
  const { items, discounts } = updateCartItem({ items: lines, discounts: given });
  return demo.office.tickets.put(exampleTicket({ NAME, ITEMS: items, DISCOUNTS: discounts }));
}

async function editing({ UNIQUE_ID }: { UNIQUE_ID: string }) {
  const register = openRegister(demo);
  await register.actions.loadTicketData();
  register.actions.chooseSavedTicket(register.actions.fetchTicket(UNIQUE_ID)!);
  return register;
}

const names = (lines: LineItem[]) => lines.map(({ NAME }) => NAME).sort();
const stored = () => demo.office.tickets.list().map(({ ITEMS }) => names(ITEMS));
const fail = (kind: Fault["kind"], path: string, method = "POST") => demo.faults.add({ kind, path, method, count: 1 });

describe("a merge", () => {
  test.each([null, "lose"] as const)(
    "takes unsaved changes along, and cooks nothing again (fault: %s)",
    async (fault) => {
      const source = order("Ada", [exampleLine(espresso, { QUANTITY: 9 }), exampleLine(cookie)]);
      const target = order("Ben", [exampleLine(bagel)], [flat(100)]);
      const { actions, getState } = await editing(source);
      actions.removeCartLine(actions.fetchCartItems()[1]!);
      actions.addCartLine(exampleLine(latte));
      if (fault) fail(fault, "tickets/*/merge");
      actions.chooseSavedTicket(await actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {}));

      // The discount has cut one espresso off the others.
      expect(stored()).toEqual([[bagel.NAME, "Espresso", "Espresso", "Latte"].sort()]);
      expect(names(demo.office.tickets.list()[0]!.ITEMS.filter(({ BATCH_ID }) => !BATCH_ID))).toEqual(["Latte"]);
      expect(getState().tickets.data).toEqual(asTold(demo.office.tickets.list()));
      expect(getState().cart).toMatchObject({ ticket: target.UNIQUE_ID, items: [] });
    },
  );

  test("that would wipe another register's line is refused, and has it at the next try", async () => {
    const [source, target] = [order("Ada", [exampleLine(espresso)]), order("Ben", [exampleLine(bagel)])];
    const { actions } = await editing(source);
    await demo.ask("POST", `tickets/${target.ID}/items`, { ITEMS: [exampleLine(cookie)] });
    const merge = () => actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    await expect(merge()).rejects.toMatchObject({ success: false });
    await merge();
    expect(stored()).toEqual([[bagel.NAME, cookie.NAME, "Espresso"].sort()]);
  });

  test("takes along what another register has changed during an outage", async () => {
    const [source, target] = [order("Ada", [exampleLine(espresso)]), order("Ben", [exampleLine(bagel)])];
    const { actions, dispatch } = await editing(source);
    dispatch(updateSocketConnected(false));
    const { items: ITEMS } = updateCartItem({ items: [{ ...source.ITEMS[0]!, QUANTITY: 3 }], discounts: [] });
    await demo.ask("PUT", `tickets/${source.ID}/items/discounts`, { ITEMS, DISCOUNTS: [] });
    await actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    expect(
      demo.office.tickets
        .list()[0]!
        .ITEMS.map(({ QUANTITY }) => QUANTITY)
        .sort(),
    ).toEqual([1, 3]);
  });

  test("leaves an item where another register has split it off at the same moment", async () => {
    const source = order("Ada", [exampleLine(espresso)]);
    const target = order("Ben", [exampleLine(bagel)]);
    const { actions, dispatch } = await editing(source);
    actions.addCartLine(exampleLine(cookie));
    await actions.saveCartTicket({ isForKitchen: false });
    await allAnswered();
    const tell = ({ ID }: { ID: number }) => dispatch(followLines(updateTicket(demo.office.tickets.get(ID)!)));
    const { ITEMS } = demo.office.tickets.get(source.ID)!;
    const TICKETS = ITEMS.map((line) => ({ items: [line], discounts: [] }));
    await demo.ask("POST", `tickets/${source.ID}/split`, { TICKETS });
    const part = demo.office.tickets.list().at(-1)!;
    const split = demo.office.tickets.get(source.ID)!;
    const reply = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/merge", count: 1 });
    const merged = actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    await until(() => demo.faults.list().length === 0);
    dispatch(followLines(updateTicket(split)));
    tell(part);
    tell(target);
    reply();
    await merged;
    await until(() => demo.office.tickets.get(target.ID)!.ITEMS.length === 2);
    await allAnswered();
    expect(stored()).toEqual([[bagel.NAME, "Espresso"].sort(), [cookie.NAME]]);
  });

  test("keeps an item of the other order, of which a crossing list had left a copy that is being taken off", async () => {
    const target = order("Ben", [exampleLine(cookie)]);
    const [original] = target.ITEMS;
    const source = order("Ada", [exampleLine(espresso), exampleLine(cookie)]);
    const copy = { ...source.ITEMS[1]!, CART_ID: original!.ID };
    demo.office.tickets.put({ ...source, ITEMS: [source.ITEMS[0]!, copy] });
    const { actions, dispatch } = await editing(source);
    const reply = demo.faults.add({ kind: "hold", method: "POST", path: "tickets/*/merge", count: 1 });
    const merged = actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    await until(() => demo.faults.list().length === 0);
    const withoutCopy = demo.office.tickets.get(target.ID)!.ITEMS.filter(({ ID }) => ID !== copy.ID);
    demo.office.tickets.put({ ...demo.office.tickets.get(target.ID)!, ITEMS: withoutCopy });
    dispatch(followLines(updateTicket({ ...source, ITEMS: [source.ITEMS[0]!] })));
    dispatch(followLines(updateTicket({ ...target, ITEMS: [original!, source.ITEMS[0]!, copy] })));
    reply();
    await merged;
    await allAnswered();
    expect(stored()).toEqual([[cookie.NAME, "Espresso"]]);
  });

  test("into a ticket that is gone sends nothing", async () => {
    const source = order("Ada", [exampleLine(espresso)]);
    const { actions, getState } = await editing(source);
    await expect(actions.mergeTickets(source.UNIQUE_ID, "tick_gone", {})).rejects.toEqual({ error: "TICKET_CLOSED" });
    expect(getState().cart.ticket).toBe(source.UNIQUE_ID);
  });
});

describe("a split", () => {
  const apart = ({ ITEMS }: { ITEMS: LineItem[] }) => ITEMS.map(({ ID }) => [ID]);

  test("shares a flat discount out: the parts cost what the whole did", async () => {
    const whole = order(
      "Ada",
      [mug, latte, espresso].map((each) => exampleLine(each)),
      [flat(mug.PRICE + 100)],
    );
    const { actions } = await editing(whole);
    actions.chooseSavedTicket(await actions.splitTicket(whole.UNIQUE_ID, [...apart(whole), []], {}));
    const parts = demo.office.tickets.list();
    expect(parts.map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.TOTAL)).toEqual(whole.ITEMS.map(({ TOTAL }) => TOTAL));
    expect(parts.map(({ DISCOUNTS }) => DISCOUNTS.length)).toEqual([1, 1, 0]);
    expect(parts.flatMap(({ ITEMS }) => ITEMS.map(({ BATCH_ID }) => BATCH_ID))).not.toContain(null);
    expect(names(actions.fetchCartItems())).toEqual([mug.NAME]);
  });

  test("has an item that was added and not saved yet on its part", async () => {
    const whole = order("Ada", [exampleLine(latte)]);
    const { actions, dispatch } = await editing(whole);
    actions.addCartLine(exampleLine(bagel));
    const answer = demo.faults.add({ kind: "hold", path: "tickets/*/items" });
    const split = actions.splitTicket(whole.UNIQUE_ID, apart(actions.fetchTicket(whole.UNIQUE_ID)!), {});
    await until(() => stored()[0]!.length === 2);
    dispatch(followLines(updateTicket(demo.office.tickets.get(whole.ID)!))); // the item has its final id there
    answer();
    await split;
    expect(stored()).toEqual([["Latte"], [bagel.NAME]]);
  });

  test("leaves a discount on the goods that carry it, though others are dearer and taxed", async () => {
    const untaxed = { ...espresso, PRICE: 1000, TAX_RATES: [] };
    const lines = [exampleLine(untaxed, { QUANTITY: 2 }), exampleLine({ ...mug, PRICE: 1500 })];
    const whole = order("Ada", lines, [flat(300)]);
    const [discounted, other, taxed] = whole.ITEMS.map(({ ID }) => ID);
    const { actions } = await editing(whole);
    await actions.splitTicket(whole.UNIQUE_ID, [[discounted!, taxed!], [other!]], {});
    const totals = demo.office.tickets.list().map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.TOTAL);
    expect(totals).toEqual([whole.PAYMENT_INTENT.TOTAL - 1000, 1000]);
  });

  test("gives an item its share of a discount that another register gave as it was added", async () => {
    const tenPercent = { ...flat(0), PERCENT_AMOUNT: 10 };
    const whole = order("Ada", [exampleLine(latte)], [tenPercent]);
    const [due] = updateCartItem({ items: [exampleLine(bagel)], discounts: [tenPercent] }).items;
    demo.office.tickets.put({ ...whole, ITEMS: [...whole.ITEMS, exampleLine(bagel)] });
    const { actions } = await editing(whole);
    const ticket = actions.fetchTicket(whole.UNIQUE_ID)!;
    await actions.splitTicket(whole.UNIQUE_ID, apart(ticket), {});
    const totals = demo.office.tickets.list().map(({ ITEMS }) => ITEMS[0]!.TOTAL);
    expect(totals).toEqual([whole.ITEMS[0]!.TOTAL, due!.TOTAL]);
  });

  test("about which nobody knows leaves nothing to charge, and is looked up before the next try", async () => {
    const whole = order("Ada", [exampleLine(latte), exampleLine(bagel)]);
    const { actions, getState } = await editing(whole);
    const doubt = {};
    fail("lose", "tickets/*/split");
    const reconnect = demo.faults.add({ kind: "unreachable", method: "GET", path: "tickets" });
    await expect(actions.splitTicket(whole.UNIQUE_ID, apart(whole), doubt)).rejects.toBeInstanceOf(Error);
    expect(getState().cart).toMatchObject({ ticket: null, items: [] });
    reconnect();
    actions.chooseSavedTicket(await actions.splitTicket(whole.UNIQUE_ID, apart(whole), doubt));
    expect(stored()).toEqual([["Latte"], [bagel.NAME]]);
    expect(names(actions.fetchCartItems())).toEqual(["Latte"]);
  });
});

describe("while another register changes it, an order", () => {
  test("that is merged takes along what was added, taken off and given there", async () => {
    const source = order("Ada", [exampleLine(espresso), exampleLine(cookie)]);
    const target = order("Ben", [exampleLine(bagel)]);
    const { actions, dispatch } = await editing(source);
    actions.removeCartLine(actions.fetchCartItems()[1]!);
    actions.addCartLine(exampleLine(latte));
    actions.addTicketDiscount(flat(100)).catch(ignore);
    await (await editing(target)).actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});

    const [merged] = demo.office.tickets.list();
    dispatch(followLines(updateTicket(merged!)));
    dispatch(followLines(flushTicket(source.UNIQUE_ID)));
    await allAnswered();
    expect(stored()).toEqual([[bagel.NAME, "Espresso", "Latte"].sort()]);
    expect(demo.office.tickets.list()[0]!.DISCOUNTS).toMatchObject([{ AMOUNT: 100 }]);
  });

  test("that is merged as its only item is exchanged takes the new one along", async () => {
    const [source, target] = [order("Ada", [exampleLine(espresso)]), order("Ben", [exampleLine(bagel)])];
    const { actions, dispatch } = await editing(source);
    const other = await editing(target);
    const removal = demo.faults.add({ kind: "hold", method: "DELETE", path: "tickets/*", count: 1 });
    actions.removeCartLine(actions.fetchCartItems()[0]!);
    actions.addCartLine(exampleLine(latte));
    const saved = actions.saveCartTicket({ isForKitchen: false });
    await until(() => stored()[0]!.length === 0);
    dispatch(followLines(updateTicket(demo.office.tickets.get(source.ID)!)));
    await other.actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    dispatch(followLines(updateTicket(demo.office.tickets.get(target.ID)!)));
    dispatch(followLines(flushTicket(source.UNIQUE_ID)));
    removal();
    await saved;
    await until(() => String(stored()) === String([bagel.NAME, "Latte"].sort()));
  });

  test("that is merged and paid at once has what was added still to pay", async () => {
    const [source, target] = [order("Ada", [exampleLine(espresso)]), order("Ben", [exampleLine(bagel)])];
    const { actions, dispatch } = await editing(source);
    actions.addCartLine(exampleLine(latte));
    await (await editing(target)).actions.mergeTickets(source.UNIQUE_ID, target.UNIQUE_ID, {});
    const [merged] = demo.office.tickets.list();
    const AMOUNT = merged!.PAYMENT_INTENT.TOTAL;
    await demo.ask("POST", `tickets/${target.ID}/process`, { SOURCES: [{ TYPE: "CASH", AMOUNT, CONTENT: AMOUNT }] });
    dispatch(followLines(updateTicket(merged!)));
    dispatch(followLines(flushTicket(source.UNIQUE_ID)));
    await until(() => stored()[0]!.length === 3);
    const unpaid = demo.office.tickets.list()[0]!.ITEMS.filter(({ DATE_PAYED }) => !DATE_PAYED);
    expect(names(unpaid)).toEqual(["Latte"]);
  });

  test.each([
    ["", false],
    [", also where it was saved before anything told of the split", true],
  ])("that is split has each change on the part that got the line%s", async (_, isSaved) => {
    const whole = order("Ada", [exampleLine(latte), exampleLine(bagel)]);
    const { actions, dispatch } = await editing(whole);
    actions.putCartLine({ ...actions.fetchCartItems()[1]!, QUANTITY: 2 });
    const groups = whole.ITEMS.map(({ ID }) => [ID]);
    await (await editing(whole)).actions.splitTicket(whole.UNIQUE_ID, groups, {});
    if (isSaved) {
      actions.putCartLine({ ...actions.fetchCartItems()[0]!, NOTES: "Hot" });
      await actions.saveCartTicket({ isForKitchen: false });
    }

    for (const part of demo.office.tickets.list()) dispatch(followLines(updateTicket(part)));
    const counts = () => demo.office.tickets.list().map(({ ITEMS }) => ITEMS.map(({ QUANTITY }) => QUANTITY));
    await until(() => counts()[1]![0] === 2);
    expect([stored(), counts()]).toEqual([
      [["Latte"], [bagel.NAME]],
      [[1], [2]],
    ]);
  });
});

test("a name that changes right after a split takes nothing off its parts", async () => {
  const whole = order("Ada", [exampleLine(latte), exampleLine(cookie)]);
  const { actions, dispatch } = await editing(whole);
  const groups = whole.ITEMS.map(({ ID }) => [ID]);
  const answer = demo.faults.add({ kind: "hold", path: "tickets/*/split" });
  const split = actions.splitTicket(whole.UNIQUE_ID, groups, {});
  await until(() => stored().length === 2);
  const [first, second] = demo.office.tickets.list() as [TicketRecord, TicketRecord];
  for (const news of [first, second, { ...first, NAME: "Adam" }]) dispatch(followLines(updateTicket(news)));
  answer();
  await split;
  await allAnswered();
  expect(stored()).toEqual([["Latte"], [cookie.NAME]]);
});

test("a split keeps its other part, also when the first is merged and paid before the answer comes", async () => {
  const whole = order("Ada", [exampleLine(latte), exampleLine(cookie)]);
  const guest = order("Ben", [exampleLine(bagel)]);
  const { actions, dispatch } = await editing(whole);
  const answer = demo.faults.add({ kind: "hold", path: "tickets/*/split" });
  const split = actions.splitTicket(
    whole.UNIQUE_ID,
    whole.ITEMS.map(({ ID }) => [ID]),
    {},
  );
  await until(() => stored().length === 3);
  const tell = () => {
    for (const ticket of demo.office.tickets.list()) dispatch(followLines(updateTicket(ticket)));
  };
  tell();
  const ITEMS = [...demo.office.tickets.get(whole.ID)!.ITEMS, ...guest.ITEMS];
  await demo.ask("POST", `tickets/${whole.ID}/merge`, { ITEMS, DISCOUNTS: [], MERGED_TICKET: guest.UNIQUE_ID });
  tell();
  const { TOTAL } = demo.office.tickets.get(whole.ID)!.PAYMENT_INTENT;
  await demo.ask("POST", `tickets/${whole.ID}/process`, { SOURCES: [{ TYPE: "CASH", AMOUNT: TOTAL, CONTENT: TOTAL }] });
  tell();
  answer();
  await split;
  await allAnswered();
  expect(stored()).toEqual([[bagel.NAME, "Latte"].sort(), [cookie.NAME]]);
});

test("a table takes one ticket, also when the answer is lost, and is free once that is gone", async () => {
  const [first, second] = [order("Ada", [exampleLine()]), order("Ben", [exampleLine()])];
  const { actions, getState } = await editing(first);
  const seat = ({ UNIQUE_ID }: typeof first) => actions.seatTicket(UNIQUE_ID, 3, exampleEmployees.manager.ID, {});
  fail("lose", "check");
  expect(await seat(first)).toMatchObject({ TABLE_ID: 3, TICKET_ID: first.ID });
  expect(getState().cart.ticket).toBeNull();
  await expect(seat(second)).rejects.toMatchObject({ success: false });
  await demo.ask("DELETE", `tickets/${first.ID}`);
  expect(await seat(second)).toMatchObject({ TICKET_ID: second.ID });
});

test("an order that grows before its table is confirmed takes that along", async () => {
  const held = order("Ada", [exampleLine()]);
  const { actions, getState } = await editing(held);
  const release = demo.faults.add({ kind: "hold", path: "check", method: "POST" });
  const seated = actions.seatTicket(held.UNIQUE_ID, 3, exampleEmployees.manager.ID, {});
  await actions.addCartLine(exampleLine(cookie));
  release();
  await seated;
  await allAnswered();
  expect([getState().cart.ticket, stored()]).toEqual([null, [["Latte", cookie.NAME].sort()]]);
});
