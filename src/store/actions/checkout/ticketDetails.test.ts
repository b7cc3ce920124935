import { events } from "@/realtime/events";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleLine } from "@/records/examples/tickets";
import type { DeviceSettings } from "@/records/settings";
import { sendOfflineSales } from "@/store/actions/checkout/queue/offlineSales";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";

const { forHere, toGo, wholesale } = exampleOrderTypes;
const PHONE = "14155550161";

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

function openSale(deviceSettings: DeviceSettings = {}) {
  const register = openRegister(demo, { deviceSettings });
  const { actions } = register;
  return {
    ...register,
    nameAda: () => actions.patchTicket({ NAME: "Ada", PHONE }),
    pay() {
      actions.updateSourceType("CASH");
      actions.updateSourceContent(actions.fetchSourceAmount());
      return actions.processSource();
    },
  };
}

const theTicket = () => demo.office.tickets.list()[0];
const hold = () => demo.faults.add({ kind: "hold", method: "POST", path: "tickets", count: 1 });
const expectAdas = (more: object = { TICKET_TYPE_ID: toGo.ID }) => {
  const PAYMENT_INTENT = { DATE_PAYED: expect.any(Number) };
  expect(demo.office.tickets.list()).toMatchObject([{ NAME: "Ada", PHONE, PAYMENT_INTENT, ...more }]);
};

test("an order is paid with the type and the name that were given while the kitchen's ticket was being made", async () => {
  const { actions, nameAda, pay } = openSale();
  actions.addCartLine(exampleLine());
  actions.prepareTicket();
  actions.patchTicketType(forHere.ID);
  const release = hold();
  await actions.fireTicket();
  await until(theTicket);
  actions.patchTicketType(toGo.ID);
  nameAda();
  release();
  await pay();
  expectAdas();
});

test.each(["before", "while", "after"])("a name given %s the first item makes the ticket stays", async (when) => {
  const { actions, getState, nameAda, pay } = openSale({ FIRE_ON_ADD_ITEM: "1" });
  if (when === "before") nameAda();
  const release = when === "while" ? hold() : () => {};
  const added = actions.addCartLine(exampleLine());
  await until(theTicket);
  if (when === "while") nameAda();
  release();
  await added;
  if (when === "after") await nameAda();
  await actions.chargeCart();
  expect(getState().ticket.name).toBe("Ada");
  actions.patchTicketType(toGo.ID);
  await pay();
  expectAdas();
});

test("a name that didn't reach its saved order at first is there once that is paid", async () => {
  const { actions, nameAda, pay } = openSale();
  const body = { NAME: "Adda", TICKET_TYPE_ID: toGo.ID, ITEMS: [exampleLine()], DISCOUNTS: [] };
  const { data: saved } = await demo.ask("POST", "tickets", body);
  actions.putTicket(saved);
  actions.openTicket(saved);
  await actions.chargeCart();
  demo.faults.add({ kind: "unreachable", method: "PATCH", path: "tickets/*", count: 1 });
  await nameAda();
  expect(theTicket()!.NAME).toBe("Adda");
  await pay();
  expectAdas();
});

test.each(["saved", "left for one of the transactions"])(
  "a name that didn't reach its order does once that is %s",
  async (way) => {
    const { actions, nameAda } = openSale();
    const body = { NAME: "Adda", TICKET_TYPE_ID: toGo.ID, ITEMS: [exampleLine()], DISCOUNTS: [] };
    const { data: saved } = await demo.ask("POST", "tickets", body);
    actions.putTicket(saved);
    actions.openTicket(saved);
    demo.faults.add({ kind: "unreachable", method: "PATCH", path: "tickets/*", count: 1 });
    await nameAda();
    if (way === "saved") await actions.saveCartTicket({ isForKitchen: false });
    else actions.resumeTicket({ ...saved, ID: 2, UNIQUE_ID: "another" });
    await until(() => theTicket()!.NAME === "Ada");
    expect(theTicket()!.PHONE).toBe(PHONE);
  },
);

test("the cart asks for the tax of the order type that was just chosen, though older news come after its answer", async () => {
  const { actions, dispatch } = openSale();
  const body = { NAME: "Ada", TICKET_TYPE_ID: toGo.ID, ITEMS: [exampleLine()], DISCOUNTS: [] };
  const { data: saved } = await demo.ask("POST", "tickets", body);
  actions.putTicket(saved);
  actions.openTicket(saved);
  actions.patchTicketType(wholesale.ID);
  await allAnswered();
  dispatch(events.TICKET_UPDATE(saved));
  expect([theTicket()!.TICKET_TYPE_ID, actions.fetchCartCharge().tax]).toEqual([wholesale.ID, 0]);
});

test("a name that has reached its order isn't sent again when the cart leaves that", async () => {
  const { actions, nameAda } = openSale();
  const body = { NAME: "Adda", TICKET_TYPE_ID: toGo.ID, ITEMS: [exampleLine()], DISCOUNTS: [] };
  const { data: saved } = await demo.ask("POST", "tickets", body);
  actions.putTicket(saved);
  actions.openTicket(saved);
  await nameAda();
  demo.office.tickets.put({ ...theTicket()!, NAME: "Ben" }); // by another register
  await actions.saveCartTicket({ isForKitchen: false });
  await allAnswered();
  expect(theTicket()!.NAME).toBe("Ben");
});

test("a name that was sent with the order doesn't take the place of a newer one when its sale comes from the queue", async () => {
  const { actions, dispatch, nameAda, pay } = openSale();
  actions.addCartLine(exampleLine());
  actions.prepareTicket();
  await nameAda();
  actions.patchTicketType(forHere.ID);
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
  const reconnect = demo.faults.add({ kind: "unreachable", path: "*", skip: 1 });
  await actions.fireTicket();
  await until(theTicket);
  actions.updateCheckoutOffline(true);
  await pay();
  actions.cleanCheckout();
  actions.leaveCheckout();
  reconnect();
  await demo.ask("PATCH", `tickets/${theTicket()!.ID}`, { NAME: "Adam" });
  await dispatch(sendOfflineSales({ toKitchen: true, onProgress: () => {} }));
  expect(demo.office.tickets.list()).toMatchObject([
    { NAME: "Adam", PHONE, PAYMENT_INTENT: { DATE_PAYED: expect.any(Number) } },
  ]);
});

test("a saved order that is paid offline gets what was said of it; what another register has changed stays", async () => {
  const { actions, dispatch, nameAda, pay } = openSale();
  const body = { NAME: "Adda", TICKET_TYPE_ID: forHere.ID, ITEMS: [exampleLine()], DISCOUNTS: [] };
  const { data: saved } = await demo.ask("POST", "tickets", body);
  actions.putTicket(saved);
  actions.openTicket(saved);
  await actions.chargeCart();
  const reconnect = demo.faults.add({ kind: "unreachable", path: "*" });
  actions.updateCheckoutOffline(true);
  await nameAda();
  await pay();
  actions.cleanCheckout();
  actions.leaveCheckout();
  reconnect();
  await demo.ask("PATCH", `tickets/${saved.ID}`, { TICKET_TYPE_ID: toGo.ID });
  await dispatch(sendOfflineSales({ toKitchen: true, onProgress: () => {} }));
  expectAdas();
});
