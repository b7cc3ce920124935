import { updateCartItem } from "@/pricing/cart";
import { buildCustomItem } from "@/pricing/customItem";
import { fetchLineItem, fetchLineItemDiscount, fetchLineItemSelection } from "@/pricing/lines";
import { exampleGroups, exampleProducts, exampleTaxes } from "@/records/examples/products";
import type { Customization } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const { falafel, cookie } = exampleProducts;
const withOnion = (modifier: Customization) =>
  fetchLineItem({
    product: falafel,
    selections: [fetchLineItemSelection({ modifier, option: modifier.OPTIONS[0] })],
  });
const withDiscount = (ID: number | null) =>
  fetchLineItem({ product: cookie, discounts: [fetchLineItemDiscount({ discount: { ID, TYPE: 1, CONTENT: 50 } })] });
const cake = (tax: number) =>
  buildCustomItem({ name: "Cake", price: 500, quantity: 1, tax }, [exampleTaxes.sales], null);

/** The register has this order open. */
async function openOrder(line: LineItem) {
  const { actions, getState } = openRegister(demo);
  await actions.putCartLine(line);
  const details = { NAME: "Ada", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
  await actions.createSavedTicket({ uniqueID: `tick_${line.ID}` }, details);
  await actions.loadTicketData();
  const ticket = getState().tickets.data.at(-1)!;
  actions.openTicket(ticket);
  return { actions, ticket };
}

test.each([
  ["the same option of another group", withOnion(exampleGroups.lightOn), withOnion(exampleGroups.without)],
  ["another discount of as much", withDiscount(null), withDiscount(7)],
  ["no tax", cake(41), cake(0)],
])("a line of an open order that is corrected to %s stays so", async (_, wrong, right) => {
  const { actions, ticket } = await openOrder(wrong);
  const read = ([line]: LineItem[]) => [
    line?.TOTAL,
    line?.SELECTIONS.map(({ MODIFIER_NAME }) => MODIFIER_NAME),
    line?.DISCOUNTS?.map(({ DISCOUNT_ID }) => DISCOUNT_ID),
  ];
  const should = read(updateCartItem({ items: [], cartItem: right }).items);
  actions.putCartLine({ ...right, ID: ticket.ITEMS[0]!.ID });
  expect(read(actions.fetchCartItems())).toEqual(should);
  await actions.saveCartTicket({ isForKitchen: true });
  expect(read(demo.office.tickets.get(ticket.ID)!.ITEMS)).toEqual(should);
});

test("a tax that is switched on again while the order is being saved is on the button", async () => {
  const { actions } = await openOrder(cake(41));
  await actions.toggleCartTax();
  const release = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.uploadCartTicket();
  await until(() => demo.faults.list().length === 0);
  await actions.toggleCartTax();
  release();
  await saved;
  expect(actions.fetchCartCharge().tax).toBe(41);
});

test("what is added to a paid order, and taken off again before that is saved, never gets there", async () => {
  const { actions, ticket } = await openOrder(withDiscount(null));
  const { TOTAL } = ticket.PAYMENT_INTENT;
  const SOURCES = [{ TYPE: "CASH", AMOUNT: TOTAL, CONTENT: TOTAL }];
  const payment = { ACCOUNT_ID: null, ITEMS: [], DISCOUNTS: [], SOURCES, PROMPT_RESPONSES: [] };
  const { data: paid } = await demo.ask("POST", `tickets/${ticket.ID}/process`, payment);
  actions.resumeTicket(await actions.reopenTicket(paid));
  actions.putCartLine(cake(41));
  const release = demo.faults.add({ kind: "hold", method: "GET", path: "tickets/*", count: 1 });
  const saved = actions.uploadCartTicket();
  await until(() => demo.faults.list().length === 0);
  actions.removeCartLine(actions.fetchCartItems().find(({ NAME }) => NAME === "Cake")!);
  release();
  await saved;
  expect(demo.office.tickets.get(ticket.ID)!.ITEMS).toHaveLength(1);
});
