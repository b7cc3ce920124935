import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { fetchTicketDiscount } from "@/pricing/lines";
import { exampleMenu } from "@/records/examples/menu";
import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";

const [tenPercent, , oneDollar] = exampleMenu.discounts;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

function openSale() {
  const register = openRegister(demo);
  register.actions.addCartLine(exampleLine(exampleProducts.latte));
  const shown = () => register.getState().cart.discounts.map(({ NOTES, AMOUNT_ADJUSTED }) => [NOTES, AMOUNT_ADJUSTED]);
  return { ...register, shown };
}

test("a discount given twice counts twice; each can be changed and taken off by itself", () => {
  const { actions, getState, shown } = openSale();
  actions.addTicketDiscount(fetchEmployeeDiscount(oneDollar!, 7));
  actions.addTicketDiscount(fetchEmployeeDiscount(oneDollar!, 7));
  expect(shown()).toEqual([
    ["$1.00", 100],
    ["$1.00", 100],
  ]);
  const [first, second] = getState().cart.discounts;
  actions.putTicketDiscount({ ...fetchEmployeeDiscount(tenPercent!, null), ID: first!.ID });
  expect(shown()).toEqual([
    ["$1.00", 100],
    ["10%", 38],
  ]);
  actions.removeTicketDiscount(second!);
  actions.putTicketDiscount(second!); // somebody has taken it off meanwhile
  expect(shown()).toEqual([["10%", 48]]);
});

test("a promotion goes alone, though neither it nor the other offers have an id yet", () => {
  const { actions, getState } = openSale();
  const [first, second] = [1, 2].map((ID) =>
    fetchTicketDiscount({ promotion: { ID, DISCOUNT: { FLAT_FEE: 50, PERCENTAGE: 0 } } }),
  );
  const reward = fetchTicketDiscount({ redeemRule: exampleRedeemRules.fiveOff });
  actions.updateCartDiscounts([first!, second!, reward]);
  actions.removeTicketDiscount(first!);
  expect(getState().cart.discounts).toMatchObject([{ REDEEM_RULE_ID: reward.REDEEM_RULE_ID }, { PROMOTION_ID: 2 }]);
});

test.each([
  ["a reward", fetchTicketDiscount({ redeemRule: exampleRedeemRules.fiveOff })],
  ["automatic", fetchTicketDiscount({ ruleDiscount: { DISCOUNT_ID: 1, NAME: "Automatic", AMOUNT: 100 } })],
])("taking off one that is %s leaves the others", (_kind, discount) => {
  const { actions, getState, shown } = openSale();
  actions.addTicketDiscount(fetchEmployeeDiscount(oneDollar!, null));
  const { items, discounts } = getState().cart;
  actions.updateCart(items);
  actions.updateCartDiscounts([...discounts, discount]);
  actions.removeTicketDiscount(discount);
  expect(shown()).toEqual([["$1.00", 100]]);
});
