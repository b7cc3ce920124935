import { exampleDevices } from "@/records/examples";
import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { DeviceSettings } from "@/records/settings";
import { scanOf } from "../../../../demo/office/scans";
import { newcomers } from "../../../../demo/seed/customers";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import { takePhone } from "../checkout/customerAnswers";
import { deleteFiredTicket } from "../checkout/journal/deleteTicket";
import { hasChanged } from "../checkout/ticketChanges";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { june, priya, unnamed, withoutPhone } = newcomers;
let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

function ringUp(deviceSettings?: DeviceSettings) {
  const register = openRegister(demo, { deviceSettings });
  const { actions, getState } = register;
  actions.updateShop({ redeemRules: Object.values(exampleRedeemRules) });
  actions.addCartLine(exampleLine(exampleProducts.latte, { QUANTITY: 2 }));
  return {
    ...register,
    attach: ({ PHONE }: typeof priya) => actions.attachByContact({ PHONE: PHONE! }),
    scan({ PHONE }: typeof priya, device = exampleDevices.front) {
      actions.hearScan(scanOf(demo.office, PHONE!, device.ID));
      actions.handlePatronScan();
    },
    /** All that the sale knows of its customer. */
    customer() {
      const { ticket, checkout } = getState();
      return [checkout.patron?.ID ?? null, ticket.accountID, ticket.name, ticket.phone, ticket.email];
    },
  };
}

const NOBODY = [null, null, null, null, null];

test.each<[string, DeviceSettings, string | null, typeof priya, string | null]>([
  ["takes its patron's name", {}, null, june, "June Abara"],
  ["keeps a name that it has", {}, "Table 4", june, "Table 4"],
  ["gives it up where the device says so", { PATRON_NAME_OVERRIDE_TICKET_NAME: "1" }, "Table 4", june, "June Abara"],
  ["gets no empty name", {}, null, unnamed, null],
])("a ticket %s", async (_, settings, name, patron, becomes) => {
  const { actions, attach, customer } = ringUp(settings);
  actions.updateTicketName(name);
  await attach(patron);
  expect(customer()).toEqual([patron.ID, patron.ACCOUNT_ID, becomes, patron.PHONE, null]);
});

type Actions = ReturnType<typeof ringUp>["actions"];
const endings: [string, (actions: Actions) => unknown][] = [
  ["the cart is binned", (actions) => actions.clearCart()],
  ["the cart is freed", (actions) => actions.freeCart()],
  ["another ticket is opened", (actions) => actions.openTicket(exampleTicket({ NAME: null as never }))],
  ["checkout is over", (actions) => actions.leaveCheckout()],
];

test.each(endings)("once %s, neither its customer nor a late answer reaches the next sale", async (_, end) => {
  const { actions, dispatch, attach, customer } = ringUp();
  await attach(june);
  actions.updateTicketEmail("typed@example.com");
  const release = demo.faults.add({ kind: "hold", path: "terminal/patron" });
  const late = [attach(priya), actions.attachListed(withoutPhone), dispatch(takePhone(priya.PHONE))];
  await end(actions);
  release();
  await Promise.all(late);
  expect(customer()).toEqual(NOBODY);
});

test("going back to the cart keeps the customer, and an answer that is on its way still counts", async () => {
  const { actions, attach, customer } = ringUp();
  actions.prepareTicket();
  const asked = attach(june);
  actions.leaveCheckout(true);
  expect(await asked).toBe("attached");
  expect(customer()[0]).toBe(june.ID);
});

test("who is chosen last stays the customer, however late the answer about the one before comes", async () => {
  const { actions, dispatch, attach, scan, customer } = ringUp();
  const late = async (ask: () => Promise<unknown>) => {
    const release = demo.faults.add({ kind: "hold", path: "terminal/patron", count: 1 });
    const answer = ask();
    await until(() => demo.faults.list().length === 0);
    return async () => {
      release();
      await answer;
    };
  };
  const wrongRow = await late(() => actions.attachListed(withoutPhone));
  await attach(june);
  await wrongRow();
  expect(customer()[0]).toBe(june.ID);
  const typed = await late(() => attach(june));
  scan(priya);
  await typed();
  expect(customer()[0]).toBe(priya.ID);
  const onDisplay = await late(() => dispatch(takePhone(june.PHONE)));
  await dispatch(takePhone(null));
  await onDisplay();
  expect(customer()[0]).toBe(null);
});

test("a scan counts only at its own register, and not once the sale is being paid", () => {
  const { actions, scan, customer, getState } = ringUp();
  scan(june, exampleDevices.bar);
  actions.updateCheckoutStep("PROCESSING");
  scan(june);
  expect([...customer(), getState().hardware.scanData]).toEqual([...NOBODY, null]);
});

test("another patron doesn't pay for the first one's reward; the same one keeps it, and their subscriptions", async () => {
  const { actions, attach, scan, getState } = ringUp();
  await attach(june);
  actions.prepareTicket();
  await actions.takeReward(exampleRedeemRules.fiveOff);
  scan(june);
  expect(getState().ticket.discounts).toHaveLength(1);
  expect(getState().checkout.patron?.SUBSCRIPTIONS).toHaveLength(1);
  scan(priya);
  const { ticket, cart, checkout } = getState();
  expect([ticket.discounts, cart.discounts, ticket.redeemRules]).toEqual([[], [], []]);
  expect([ticket.name, checkout.step, checkout.patron?.SUBSCRIPTIONS]).toEqual(["Priya Nair", "TYPE", undefined]);
});

test("unlinking gives up the card that is being asked for, and comes too late for a sale that is processed", async () => {
  const { actions, attach, customer, getState } = ringUp();
  await attach(june);
  actions.prepareTicket();
  actions.updateCheckoutStep("PROCESSING");
  actions.detachCustomer({ keepsName: false });
  expect(customer()[0]).toBe(june.ID);

  const { data: intent } = await demo.ask("POST", "terminal/checkout/wifi/v2", { TOTAL: 1028 });
  actions.updateCheckout({ step: "CARD", stripePaymentIntent: intent });
  actions.detachCustomer({ keepsName: false });
  expect([...customer(), getState().checkout.step]).toEqual([...NOBODY, "PAYMENT"]);
  await until(() => demo.office.intents.get(intent.id)?.status === "canceled");
});

test("a named cart reaches the kitchen with its lines, and leaves it when it is binned", async () => {
  const { actions, getState } = ringUp({ SEND_NAMED_TICKETS: "1" });
  actions.prepareTicket();
  actions.leaveCheckout(true); // checkout's copy of the lines is gone
  actions.patchTicket({ NAME: "Sam" });
  actions.fireNamedTicket();
  await until(() => getState().ticket.id);
  expect(demo.office.tickets.list().map(({ NAME, ITEMS }) => [NAME, ITEMS.length])).toEqual([["Sam", 1]]);

  await actions.clearCart();
  await until(() => demo.office.tickets.list().length === 0);
  actions.patchTicket({ NAME: "Nothing yet" });
  actions.fireNamedTicket();
  expect(getState().checkout.isFiredTicket).toBe(false);
});

test("an order that the kitchen has forgets the e-mail address of a wrong customer for the right one's", async () => {
  const { actions, dispatch, attach } = ringUp({ SEND_NAMED_TICKETS: "1" });
  const isSaid = (EMAIL: string | null) => until(() => demo.office.tickets.list()[0]?.EMAIL === EMAIL);
  await attach(june);
  actions.fireNamedTicket();
  await isSaid(june.EMAIL);
  actions.detachCustomer({ keepsName: false });
  await actions.attachListed(withoutPhone);
  await isSaid(withoutPhone.EMAIL);
  await dispatch(takePhone(unnamed.PHONE)); // on their own display
  await isSaid(unnamed.EMAIL);
});

test("what was added to a named cart is no other register's change while the kitchen loses the order", async () => {
  const { actions, dispatch, getState } = ringUp({ SEND_NAMED_TICKETS: "1" });
  actions.patchTicket({ NAME: "Sam" });
  actions.fireNamedTicket();
  await until(() => getState().ticket.id);
  actions.addCartLine(exampleLine(exampleProducts.cookie));
  actions.prepareTicket();
  const [news] = demo.office.tickets.list();
  const deleted = dispatch(deleteFiredTicket()); // "Back"
  expect(dispatch(hasChanged(news!))).toBe(false);
  expect(await deleted).toBe(true);
});

test("an order that the kitchen has by its customer's name stays that one when it is saved", async () => {
  const { actions, getState } = ringUp({ SEND_NAMED_TICKETS: "1" });
  actions.patchTicket({ NAME: "Sam" });
  actions.fireNamedTicket();
  await until(() => getState().ticket.id);
  const { id } = getState().ticket;
  actions.addCartLine(exampleLine(exampleProducts.cookie));
  const details = { NAME: "Table 4", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
  const order = { uniqueID: "tick_saved" };
  const release = demo.faults.add({ kind: "unreachable", path: "tickets/*" });
  await expect(actions.createSavedTicket(order, details)).rejects.toBeDefined();
  release();
  await actions.createSavedTicket(order, details);
  expect(demo.office.tickets.list()).toMatchObject([{ ID: id, NAME: "Table 4", ITEMS: [{}, {}] }]);
  expect(getState().cart.ticket).toBe(order.uniqueID);
});

test.each([
  ["hears a customer's corrected name", null, { FULL_NAME: "June Lind" }, "June Lind"],
  ["keeps an order's own name when its customer's notes change", "Table 4", { NOTES: "Decaf" }, "Table 4"],
])("the kitchen %s", async (_, name, edit, becomes) => {
  const { actions, attach, getState } = ringUp();
  actions.prepareTicket();
  actions.updateTicketName(name);
  await attach(june);
  actions.followPatron({ ...getState().checkout.patron!, ...edit });
  await actions.fireTicket();
  await until(() => getState().ticket.id);
  await allAnswered();
  expect(demo.office.tickets.list().map(({ NAME }) => NAME)).toEqual([becomes]);
});
