import { updateCartItem } from "@/pricing/cart";
import { buildCustomItem } from "@/pricing/customItem";
import { fetchLineItem, fetchLineItemDiscount, fetchLineItemSelection } from "@/pricing/lines";
import { exampleGroups, exampleProducts, exampleTaxes } from "@/records/examples/products";
import type { Customization } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";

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

test.each([
  ["the same option of another group", withOnion(exampleGroups.lightOn), withOnion(exampleGroups.without)],
  ["another discount of as much", withDiscount(null), withDiscount(7)],
  ["no tax", cake(41), cake(0)],
])("a line of an open order that is corrected to %s stays so", async (_, wrong, right) => {
  const { actions, getState } = openRegister(demo);
  await actions.putCartLine(wrong);
  const details = { NAME: "Ada", NOTES: null, TICKET_TYPE_ID: 1, DATE_SCHEDULED: null, PRE_AUTHORIZATION_ID: null };
  await actions.createSavedTicket({ uniqueID: `tick_${wrong.ID}` }, details);
  await actions.loadTicketData();
  const ticket = getState().tickets.data.at(-1)!;
  actions.openTicket(ticket);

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
