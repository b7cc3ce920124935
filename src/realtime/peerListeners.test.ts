import type { ListenTcp } from "@/platform/contracts";
import { listenTcp } from "@/platform/tcp";
import { fetchTipLineItem } from "@/pricing/lines";
import { examplePatrons } from "@/records/examples/customers";
import { exampleFundraiser, exampleRedeemRules } from "@/records/examples/offers";
import { exampleLine } from "@/records/examples/tickets";
import type { DeviceSettings } from "@/records/settings";
import { getPeerServer, setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import type { CheckoutState } from "@/store/slices/checkout";
import { type Demo, startDemo } from "../../demo/server";
import { allAnswered } from "../../tests/allAnswered";
import { openRegister } from "../../tests/openRegister";
import { until } from "../../tests/until";
import { openPeerLink } from "./peerListeners";

jest.mock("@/platform/tcp");

const tell = jest.fn();

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());
beforeEach(() => void jest.mocked(listenTcp).mockReturnValue(() => {}));
afterEach(() => {
  getPeerServer()?.close();
  setRunning({ peerServer: null });
  jest.clearAllMocks();
  demo.faults.clear();
});

/** A latte for $5.14 in checkout, and the companion beside it. */
function openCheckout(step: CheckoutState["step"] = "PAYMENT", deviceSettings: DeviceSettings = {}) {
  const contentContainer = { getCurrentRoute: () => ({ name: "Checkout" }), goBack: jest.fn() };
  setRunning({ peerServer: null, contentContainer: contentContainer as never });
  const register = openRegister(demo, { deviceSettings });
  const { actions, getState } = register;
  actions.putCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateTicketType(1);
  actions.updateCheckoutStep(step);
  openPeerLink(tell);
  const [, onClient] = jest.mocked(listenTcp).mock.lastCall as Parameters<ListenTcp>;
  let packets: { key: string; value: never; unique?: string }[] = [];
  const write = (frame: string) => {
    const packet = JSON.parse(frame.slice(6, -"___EOM___".length));
    packets.push(packet);
    if (packet.unique) setImmediate(take, JSON.stringify({ key: "confirm", value: packet.unique }));
  };
  const take = onClient({ isOpen: true, write });
  /** Answers with what comes back at once. */
  const send = (key: string, value?: unknown) => {
    packets = [];
    take(JSON.stringify({ key, value, unique: String(Math.random()) }));
    return packets;
  };
  const due = () => ({ source: getState().checkout.source.AMOUNT, total: actions.fetchTotal() });
  return { ...register, send, due, contentContainer };
}

const LATTE = 514;
const donation = (amount: unknown) => ({ fundraiser: exampleFundraiser(), amount });

test.each<[string, unknown, number, CheckoutState["step"]]>([
  ["rounds up", -1, 86, "PAYMENT"],
  ["gives an amount", 250, 250, "CASH"],
  ["sends nonsense", -200, 0, "PAYMENT"],
  ["is late: a card is being charged", 250, 0, "CARD"],
  ["is late: the sale is over", 250, 0, "RECEIPT"],
  ["is late: the next sale is in the cart", 250, 0, "TYPE"],
])("a donor %s", (_, amount, given, step) => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  const { send, due, getState } = openCheckout(step);
  send("fundraiser", donation(amount));
  expect(due()).toEqual({ source: LATTE + given, total: LATTE + given });
  expect(getState().checkout.items).toMatchObject(given ? [{ NAME: "Harbor Food Pantry Donation", TOTAL: given }] : []);
});

test("whole dollars are rounded up, too", () => {
  const { send, due, actions } = openCheckout();
  actions.updateSourceAmount(1200);
  send("fundraiser", donation(-1));
  expect(due().source).toBe(1300);
});

test("one tip is charged, however often the customer taps", async () => {
  const { send, actions, getState } = openCheckout();
  const tips = () => [...getState().checkout.items, ...(getState().checkout.ticket?.ITEMS ?? [])];
  send("tip", 900); // nobody asked for one
  expect(tips()).toEqual([]);

  const source = { TYPE: "CARD_PRESENT", AMOUNT: LATTE, AMOUNT_TIP: 0, ITEMS: [] } as never;
  const intent = (await demo.ask("POST", "terminal/checkout/wifi/v2", { TOTAL: LATTE, CART: [] })).data;
  actions.updateCheckout({ step: "TIP", source, stripePaymentIntent: intent });
  send("tip", 150);
  send("tip", 200);
  await until(() => getState().checkout.step !== "TIP");
  send("tip", 300);
  expect(getState().ticket.sources).toMatchObject([{ AMOUNT: LATTE + 150, AMOUNT_TIP: 150 }]);
});

test("a payment that the customer cancels on the reader is taken back, with its tip", async () => {
  const { send, due, actions, getState } = openCheckout();
  const tip = fetchTipLineItem(150);
  const intent = (await demo.ask("POST", "terminal/checkout/wifi/v2", { TOTAL: LATTE + 150, CART: [] })).data;
  actions.insertCheckoutItem(tip);
  const source = { ...getState().checkout.source, AMOUNT: LATTE + 150, TIP_ID: tip.ID };
  const paying = { source, stripePaymentIntent: intent, isProcessing: true };
  actions.updateCheckout({ ...paying, step: "CARD" });
  send("payment_cancel"); // too late: it has been authorised
  expect(getState().checkout).toMatchObject({ ...paying, step: "CARD" });

  actions.updateCheckout({ isProcessing: false });
  send("payment_cancel");
  expect(getState().checkout).toMatchObject({ step: "PAYMENT", stripePaymentIntent: null, items: [] });
  expect(due()).toEqual({ source: LATTE, total: LATTE });
  expect(tell).toHaveBeenCalledWith("Payment Cancelled", "Payment has been cancelled by the Card Reader");
  await until(() => demo.office.intents.get(intent.id)?.status === "canceled");
  send("payment_cancel");
  expect(tell).toHaveBeenCalledTimes(1);
});

test("a customer who leaves ends a finished sale, but none that is half paid", () => {
  const { send, actions, getState, contentContainer } = openCheckout("PAYMENT", { NEW_ORDER_TO_SAVED_TICKET: "1" });
  const sources = [{ TYPE: "CASH", AMOUNT: 200, ITEMS: [] }] as never;
  actions.updateTicketSources(sources);
  send("leave");
  expect(getState().ticket.sources).toEqual(sources);
  actions.updateCheckout({ step: "RECEIPT", ticket: { ID: 1, NAME: null, ITEMS: [] } as never });
  for (const garbled of [{ POINTS: {} }, { SUBSCRIPTIONS: 5 }]) send("claimed", { ACCOUNT_ID: 3, ...garbled });
  expect(getState().checkout.patron).toBeNull();
  send("claimed", { ACCOUNT_ID: 3, ACCOUNT_NAME: "Ada Abara", POINTS: 60, POINTS_EARNED: 5 });
  expect(getState().checkout).toMatchObject({
    ticket: { ID: 1, NAME: "Ada Abara", ACCOUNT_ID: 3, POINTS: 60, POINTS_EARNED: 5 },
    patron: { FULL_NAME: "Ada Abara", POINTS: 60 },
  });
  send("leave");
  expect(getState()).toMatchObject({
    checkout: { ticket: null },
    ticket: { sources: [] },
    register: { openSavedTickets: true },
  });
  send("claimed", { ACCOUNT_ID: 3, ACCOUNT_NAME: "Ada Abara", POINTS: 60, POINTS_EARNED: 5 });
  expect(getState().checkout.patron).toBeNull();
  expect(contentContainer.goBack).toHaveBeenCalledTimes(1);
});

test("a customer who leaves after an offline sale ends it, and its goods aren't sold twice", async () => {
  const { send, actions, getState } = openCheckout();
  await actions.processOffline();
  send("leave");
  expect(getState()).toMatchObject({
    checkout: { step: setupStore().getState().checkout.step },
    cart: { items: [] },
    ticket: { uniqueID: null },
    offline: { tickets: [{ ITEMS: [{ TOTAL: LATTE }] }] },
  });
});

test("a reward replaces the one before, and a saved ticket has it first", async () => {
  const { send, due, actions, getState } = openCheckout();
  const { tenPercent, freeCoffee } = exampleRedeemRules;
  actions.updateShop({ redeemRules: [tenPercent, freeCoffee] });
  const choose = (rule: object) => send("loyalty", { rule: JSON.stringify(rule) });
  const [ada] = examplePatrons(1);
  actions.updateCheckoutPatron({ ...ada!, POINTS: freeCoffee.POINT_AMOUNT - 1 });
  choose(freeCoffee);
  choose({ ...freeCoffee, POINT_AMOUNT: 0 }); // the price is the register's to say
  choose({ ...freeCoffee, ID: 4711, POINT_AMOUNT: 0 });
  expect(due().total).toBe(LATTE);
  actions.updateCheckoutPatron({ ...ada!, POINTS: 200 });
  choose(freeCoffee);
  expect(due()).toEqual({ source: 0, total: 0 });
  send("loyalty", null);
  choose(tenPercent);
  await until(() => due().total > 0);
  const reduced = due().total;
  expect([reduced, due().source, getState().ticket.redeemRules]).toEqual([462, 462, [tenPercent]]);

  const { items: ITEMS, discounts: DISCOUNTS } = actions.fetchCartLists();
  const saved = { NAME: "Ada", TICKET_TYPE_ID: 1, ITEMS, DISCOUNTS, SOURCES: [] };
  const { ID } = (await demo.ask("POST", "tickets", saved)).data;
  actions.updateTicketID(ID);
  demo.faults.add({ kind: "refuse", path: "tickets/*", method: "PUT", count: 1 });
  await expect(actions.takeReward(freeCoffee)).rejects.toBeDefined();
  expect([due().total, getState().cart.redeemRules]).toEqual([reduced, [tenPercent]]);
  choose(freeCoffee);
  await until(() => due().total === 0);
  expect(demo.office.tickets.get(ID)?.DISCOUNTS).toMatchObject([{ REDEEM_RULE_ID: freeCoffee.ID }]);

  actions.updateCheckoutStep("CARD");
  expect(await actions.takeReward(tenPercent)).toBe(false);
});

test("a customer who leaves takes their reward along", async () => {
  const { send, actions, getState } = openCheckout();
  actions.updateCheckoutPatron({ ...examplePatrons(1)[0]!, POINTS: 200 });
  expect(await actions.takeReward(exampleRedeemRules.freeCoffee)).toBe(true);
  send("leave");
  expect(getState().cart).toMatchObject({ items: [{ TOTAL: LATTE }], discounts: [] });
});

test("a phone number names the customer of this sale, and of no later one", async () => {
  const [ada, ben] = examplePatrons(2);
  const { send, actions, getState } = openCheckout();
  send("patron", ada!.PHONE);
  await until(() => getState().checkout.patron);
  expect(getState()).toMatchObject({
    ticket: { name: ada!.FULL_NAME, phone: ada!.PHONE, accountID: ada!.ACCOUNT_ID },
    checkout: { patron: { ID: ada!.ID, GIFT_CARDS: [{ BALANCE: 5000 }] } },
  });
  send("patron", null);
  expect(getState()).toMatchObject({
    ticket: { name: null, phone: null, accountID: null },
    checkout: { patron: null },
  });

  actions.updateTicketName("Table 4");
  send("patron", ben!.PHONE);
  await until(() => getState().checkout.patron);
  expect(getState().ticket).toMatchObject({ name: "Table 4", phone: ben!.PHONE });

  send("patron", ada!.PHONE);
  actions.leaveCheckout();
  await allAnswered();
  expect(getState().checkout.patron).toBeNull();
});

test("a companion that has lost track gets the present state", () => {
  const { send, getState } = openCheckout();
  const total = { cart: LATTE, source: LATTE, total: LATTE };
  expect(send("refresh")).toMatchObject([
    { key: "refresh", value: { step: "PAYMENT", payment: null, patron: null, total } },
    { key: "route", value: "checkout" },
    { key: "confirm" },
  ]);
  setRunning({ contentContainer: null });
  expect(send("refresh")).toMatchObject([
    { key: "refresh", value: { step: null, payment: null, cart: getState().cart } },
    { key: "route", value: "cart" },
    { key: "confirm" },
  ]);
});
