import { io } from "socket.io-client";
import { updateCartItem } from "@/pricing/cart";
import { fetchTicketDiscount } from "@/pricing/lines";
import { exampleDevices } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";
import { until } from "../../tests/until";
import { type Demo, startDemo } from "../server";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const { latte, cookie } = exampleProducts;
const cash = (AMOUNT: number) => ({ TYPE: "CASH", AMOUNT, AMOUNT_TIP: 0, CONTENT: AMOUNT, ITEMS: [] });
const total = (lines: LineItem[]) => lines.reduce((sum, { TOTAL }) => sum + TOTAL, 0);
const sale = (more: object = {}, lines = [exampleLine(latte), exampleLine(cookie, { QUANTITY: 2 })]) => ({
  NAME: "Ada",
  TICKET_TYPE_ID: 1,
  ITEMS: lines,
  DISCOUNTS: [],
  SOURCES: [cash(total(lines))],
  ...more,
});

/** A device that listens; answers with the events it has heard since the last call, once there are `count`. */
async function listen(device: { ID: number }) {
  const { token: _, device: TOKEN, location: LOCATION } = demo.signedIn(device);
  const socket = io(demo.url, { forceNew: true });
  const heard: string[] = [];
  let hasJoined = false;
  socket.onAny((name) => {
    if (name === "ALL_SUPPORT_TEXT_CLOSED") hasJoined = true;
    else heard.push(name);
  });
  await new Promise<void>((resolve) => socket.on("connect", resolve));
  socket.emit("device", { LOCATION, TOKEN });
  socket.emit("join-device-room", { DEVICE_ID: device.ID });
  await until(() => {
    demo.tell("ALL_SUPPORT_TEXT_CLOSED", {});
    return hasJoined;
  });
  return {
    close: () => socket.close(),
    async heard(count: number) {
      await until(() => heard.length >= count);
      return heard.splice(0);
    },
  };
}

test("a paid sale becomes one ticket, also when it is sent twice", async () => {
  const first = await demo.ask("POST", "tickets", sale({ UNIQUE_ID: "tick_twice" }));
  expect(first.data).toMatchObject({
    UNIQUE_ID: "tick_twice",
    TICKET_TYPE_NAME: "For Here",
    PAYMENT_INTENT: { AMOUNT_PAYED: total(sale().ITEMS), DATE_PAYED: expect.any(Number) },
  });
  expect(first.data.ITEMS.map(({ SEQ }: LineItem) => SEQ)).toEqual([1, 2]);
  const second = await demo.ask("POST", "tickets", sale({ UNIQUE_ID: "tick_twice" }));
  expect(second.data.ID).toBe(first.data.ID);
  expect(demo.office.tickets.filter(({ UNIQUE_ID }) => UNIQUE_ID === "tick_twice")).toHaveLength(1);
});

test("refuses sums that don't add up, payments that don't cover them, and what nobody has", async () => {
  const line = exampleLine(latte);
  const short = { ...line, AMOUNT: line.AMOUNT - 100, TOTAL: line.TOTAL - 100 };
  const card = (CONTENT: string) => ({ ...cash(total([line])), TYPE: "CARD_PRESENT", CONTENT });
  const wrong: [code: string, body: object][] = [
    ["AMOUNT_INVALID", sale({}, [{ ...line, TOTAL: line.TOTAL + 1 }])],
    ["AMOUNT_INVALID", sale({}, [short])], // its selections say otherwise
    ["AMOUNT_INVALID", sale({}, [exampleLine(latte, { QUANTITY: 0.5 })])],
    ["PRODUCT_INVALID", sale({}, [{ ...line, OBJECT_ID: 4711 }])],
    ["TICKET_TYPE_INVALID", sale({ TICKET_TYPE_ID: 99 })],
    ["EMPLOYEE_INVALID", sale({ EMPLOYEE_ID: 99 })],
    ["PAYMENT_INVALID", sale({ SOURCES: [cash(100)] })],
    ["PAYMENT_INVALID", sale({ SOURCES: [{ ...cash(total([line])), CONTENT: 1 }] }, [line])],
    ["PAYMENT_INVALID", sale({ SOURCES: [card("pi_unknown")] }, [line])],
    ["INSUFFICIENT_FUNDS", sale({ SOURCES: [{ ...card("6006-3"), TYPE: "E_GIFT_CARD" }] }, [line])],
  ];
  const before = demo.office.tickets.list().length;
  for (const [code, body] of wrong) {
    expect(await demo.ask("POST", "tickets", body)).toMatchObject({ success: false, error: code });
  }
  expect(demo.office.tickets.list()).toHaveLength(before);
});

test("takes a card once it is authorised, and only once", async () => {
  const lines = [exampleLine(latte)];
  const TOTAL = total(lines);
  const { data: intent } = await demo.ask("POST", "terminal/checkout/wifi/v2", { TOTAL, TAX: 0, CART: lines });
  const source = { ...cash(TOTAL), TYPE: "CARD_PRESENT", CONTENT: intent.id };
  const pay = () => demo.ask("POST", "tickets", sale({ SOURCES: [source] }, lines));
  const reader = demo.reader();
  const ask = () =>
    demo.ask("POST", "terminal/process", { READER_ID: reader.id, PAYMENT_ID: intent.id, SKIP_TIPPING: false });
  const status = async () => (await demo.ask("GET", `stripe/payment/${intent.id}`)).data;

  await ask();
  reader.decline();
  expect(await status()).toMatchObject({ status: "payment_failed", last_payment_error: { code: "card_declined" } });
  expect((await pay()).error).toBe("PAYMENT_INVALID");
  await ask();
  reader.tap("tipping", 100);
  expect(await status()).toMatchObject({ status: "requires_capture", amount_details: { tip: { amount: 100 } } });
  expect((await pay()).error).toBe("PAYMENT_INVALID"); // the tip is missing

  const tip = { ...lines[0]!, ID: 5, NAME: "Tip", TYPE: "TIP", OBJECT_ID: null, SELECTIONS: [], AMOUNT_TAX: 0 };
  lines.push({ ...tip, AMOUNT: 100, TOTAL: 100 });
  Object.assign(source, { AMOUNT: TOTAL + 100, AMOUNT_TIP: 100 });
  expect((await pay()).data.PAYMENT_INTENT).toMatchObject({
    AMOUNT_TIP: 100,
    PAYMENTS: [{ CARD: { LAST_FOUR: "4242" } }],
  });
  expect((await pay()).error).toBe("PAYMENT_INVALID"); // another sale with the same payment
});

test("tells every device of the location, the sender included", async () => {
  const [register, kitchen] = await Promise.all([listen(exampleDevices.front), listen(exampleDevices.kitchen)]);
  const heard = async (...events: string[]) => {
    expect([await register.heard(events.length), await kitchen.heard(events.length)]).toEqual([events, events]);
  };
  // Sent to the kitchen before it is paid.
  const { data: ticket } = await demo.ask("POST", "tickets", sale({ FROM_CHECKOUT: 1, SOURCES: undefined }));
  expect(ticket.DATE_SENT).toBeNull();
  await heard("TICKET_CREATE");
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}`, {});
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}`, {}); // nothing new: no second slip
  await heard("TICKET_SENT");
  const ITEMS = ticket.ITEMS.map(({ ID }: LineItem) => ID);
  await demo.ask("PATCH", `tickets/${ticket.UNIQUE_ID}/lines`, { ITEMS });
  await heard("LINE_ITEMS_STARTED", "TICKET_STARTED");
  await demo.ask("POST", `tickets/${ticket.ID}/process`, { ITEMS: [], SOURCES: [cash(total(ticket.ITEMS))] });
  await heard("TICKET_PROCESSED");
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}/lines`, { ITEMS });
  await heard("LINE_ITEMS_COMPLETED", "TICKET_COMPLETED");
  expect((await demo.ask("GET", "tickets")).data).not.toContainEqual(expect.objectContaining({ ID: ticket.ID }));
  register.close();
  kitchen.close();
});

test("a save keeps the lines that it knows, and sends the kitchen only the new ones", async () => {
  const { data: ticket } = await demo.ask("POST", "tickets", sale({ SOURCES: undefined }));
  const save = async (lines: LineItem[]) =>
    (await demo.ask("PUT", `tickets/${ticket.ID}`, { ITEMS: lines, DISCOUNTS: [] })).data;
  const first = await save(ticket.ITEMS);
  const second = await save([...first.ITEMS, exampleLine(cookie)]);
  expect(second.ITEMS.slice(0, 2)).toEqual(first.ITEMS);
  expect(second.BATCHES).toHaveLength(2);
  expect(second.ITEMS[2].BATCH_ID).toBe(second.BATCHES[1].ID);

  // A flat discount cuts a line in two. The kitchen has both parts.
  const { items, discounts } = updateCartItem({
    items: second.ITEMS,
    discounts: [fetchTicketDiscount({ discount: { ID: null, TYPE: 0, CONTENT: latte.PRICE + 50 } })],
  });
  const { data: cut } = await demo.ask("PUT", `tickets/${ticket.ID}`, { ITEMS: items, DISCOUNTS: discounts });
  expect([cut.ITEMS.length, cut.BATCHES]).toEqual([4, second.BATCHES]);
});

test("a paid order that its register closes stays with the kitchen until it is made", async () => {
  const { data: ticket } = await demo.ask("POST", "tickets", sale());
  const isOpen = async () => (await demo.ask("GET", "tickets")).data.some(({ ID }: TicketRecord) => ID === ticket.ID);
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}/close`, {});
  expect(await isOpen()).toBe(true);
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}/lines`, { ITEMS: ticket.ITEMS.map(({ ID }: LineItem) => ID) });
  expect(await isOpen()).toBe(false);
});

test("a line that is taken back just after the last one was made reopens its ticket", async () => {
  const { data: ticket } = await demo.ask("POST", "tickets", sale());
  const ITEMS = ticket.ITEMS.map(({ ID }: LineItem) => ID);
  await demo.ask("POST", `tickets/${ticket.UNIQUE_ID}/lines`, { ITEMS });
  await demo.ask("DELETE", `tickets/${ticket.UNIQUE_ID}/lines`, { ITEMS: [ITEMS[0]] });
  expect((await demo.ask("GET", "tickets")).data).toContainEqual(expect.objectContaining({ ID: ticket.ID }));
});

test("an expo screen hands out every round, split or merged, and holds up no order that it doesn't show", async () => {
  const { ID } = exampleDevices.grill;
  const before = demo.office.deviceSettings.get(ID)!;
  demo.office.deviceSettings.put({
    ID,
    SETTINGS: { ...before.SETTINGS, TICKET_EXPO_SCREEN: "1", TICKET_TYPES: "[1]" },
  });
  const isOver = (ticket: { ID: number }) => Boolean(demo.office.tickets.get(ticket.ID)!.DATE_COMPLETED);
  const order = async (more = {}) => (await demo.ask("POST", "tickets", sale({ SOURCES: undefined, ...more }))).data;
  const cook = async (ticket: { ID: number }, added: LineItem[] = []) => {
    const ITEMS = [...demo.office.tickets.get(ticket.ID)!.ITEMS, ...added];
    const sent = (await demo.ask("PUT", `tickets/${ticket.ID}`, { ITEMS, DISCOUNTS: [] })).data;
    await demo.ask("POST", `tickets/${ticket.ID}/lines`, { ITEMS: sent.ITEMS.map((line: LineItem) => line.ID) });
    return sent;
  };
  const takeAway = await order({ TICKET_TYPE_ID: 2 });
  await cook(takeAway);
  expect(isOver(takeAway)).toBe(true);

  const ticket = await order();
  await cook(ticket);
  expect(isOver(ticket)).toBe(false);
  await demo.ask("POST", `tickets/${ticket.ID}/expo`);
  expect(isOver(ticket)).toBe(true);
  const { ITEMS } = await cook(ticket, [exampleLine(cookie)]);
  expect(isOver(ticket)).toBe(false);

  const TICKETS = [ITEMS.slice(0, 1), ITEMS.slice(1)].map((items) => ({ items, discounts: [] }));
  const [first, second] = (await demo.ask("POST", `tickets/${ticket.ID}/split`, { TICKETS })).data;
  expect([first, second].map(isOver)).toEqual([true, false]); // the first round was handed out
  const toHandOut = ({ ID }: { ID: number }) => {
    const screen = makeKitchen({ TICKET_EXPO_SCREEN: "1" }, { ...exampleMenu, devices: [] });
    const { received, inProgress } = screen.sort([demo.office.tickets.get(ID)!], Date.now());
    return [...received, ...inProgress].flatMap((card) => card.FILTERED_ITEMS.map(({ NAME }) => NAME));
  };
  const merge = async (target: { ID: number }, source: TicketRecord) => {
    const ITEMS = [...demo.office.tickets.get(target.ID)!.ITEMS, ...source.ITEMS];
    const whole = { MERGED_TICKET: source.UNIQUE_ID, ITEMS, DISCOUNTS: [] };
    await demo.ask("POST", `tickets/${target.ID}/merge`, whole);
    return toHandOut(target);
  };
  expect(await merge(first, second)).toEqual([cookie.NAME]); // not what was handed out
  expect(isOver(first)).toBe(false);

  const [early, late] = [await order(), await order()];
  for (const each of [early, late]) await cook(each);
  await demo.ask("POST", `tickets/${late.ID}/expo`);
  expect(await merge(early, late)).toContain(latte.NAME); // rather twice than never
  demo.office.deviceSettings.put(before);
});

test("a kiosk's customer is told when the kitchen is done, once", async () => {
  const told = () => demo.office.messages.filter(({ CONTENT }) => CONTENT.includes("is ready for pickup")).length;
  const order = sale({ PLATFORM: "KIOSK", PHONE: "14155550111" });
  const { ID, ITEMS } = (await demo.ask("POST", "tickets", order)).data;
  for (const line of ITEMS) {
    expect(told()).toBe(0);
    await demo.ask("POST", `tickets/${ID}/lines`, { ITEMS: [line.ID] });
  }
  await demo.ask("POST", `tickets/${ID}/expo`);
  expect(told()).toBe(1);
});
