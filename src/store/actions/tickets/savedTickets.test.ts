import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { newTicketID } from "./soldTickets";

const { forHere, wholesale } = exampleOrderTypes;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const named = (name: string) => demo.office.tickets.filter(({ NAME }) => NAME === name);

test("the cart becomes one open ticket, also when the first answer was lost, and goes on with it", async () => {
  const { actions, getState } = openRegister(demo);
  actions.addCartLine(exampleLine());
  const order = [newTicketID(), { name: "Ada", type: forHere.ID }] as const;
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
  await expect(actions.createSavedTicket(...order)).rejects.toBeDefined();
  expect(getState().cart).toMatchObject({ ticket: null, items: [{}] });
  await actions.createSavedTicket(...order);
  expect(named("Ada")).toMatchObject([{ ITEMS: [{ NAME: "Latte" }], DATE_SENT: null }]);
  expect(actions.fetchCartTicket()).toMatchObject({ NAME: "Ada", UNIQUE_ID: order[0] });

  await actions.changeSavedTicket(actions.fetchCartTicket()!, { name: "Ben", type: wholesale.ID });
  expect(named("Ben")).toMatchObject([{ TICKET_TYPE_ID: wholesale.ID }]);
  expect([getState().cart.tax, getState().ticket.name]).toEqual([false, "Ben"]);
});

test("where the device wants that, the kitchen gets the ticket and the cart is free: the next sale is taxed", async () => {
  const { actions, getState } = openRegister(demo, { deviceSettings: { FLUSH_TICKET_ON_CREATE: "1" } });
  actions.addCartLine(exampleLine(exampleProducts.bagel));
  await actions.createSavedTicket(newTicketID(), { name: "Cleo", type: wholesale.ID });
  expect(named("Cleo")).toMatchObject([{ DATE_SENT: expect.any(Number) }]);
  expect(getState().cart).toMatchObject({ ticket: null, items: [], tax: true });
});
