import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { setCartItems } from "@/store/slices/cart";
import { setCheckoutItems } from "@/store/slices/checkout";
import { updateShop } from "@/store/slices/shop";
import { updateTicket } from "@/store/slices/ticket";
import * as totals from "./totals";

const { latte, bagel } = exampleProducts;
const taxed = exampleLine({ ...latte, TAX_OVERRIDE: 1 }); // taxed whatever the order type
const line = exampleLine(bagel);
const paid = exampleLine(bagel, { DATE_PAYED: 1 });
const tip = { ...line, ID: 1, NAME: "Tip", TYPE: "TIP", OBJECT_ID: null, product: undefined, AMOUNT: 200, TOTAL: 200 };
Object.assign(tip, { AMOUNT_TAX: 0 });

function open(ticket: object, items = [tip]) {
  setRunning({ store: null });
  const store = setupStore();
  store.dispatch(updateTicket({ items: [paid, taxed, line], ...ticket }));
  store.dispatch(setCheckoutItems(items));
  return store;
}

test.each([
  ["with tax", {}, taxed.AMOUNT_TAX + line.AMOUNT_TAX],
  ["without tax", { taxEnabled: false }, 0],
  ["under a tax-free order type", { taxTicketTypeEnabled: false }, taxed.AMOUNT_TAX],
])("counts what is still to pay, %s", (_, ticket, tax) => {
  const { dispatch } = open(ticket);
  const amount = taxed.AMOUNT + line.AMOUNT + 200;
  expect([dispatch(totals.fetchAmount()), dispatch(totals.fetchTax())]).toEqual([amount, tax]);
  expect(dispatch(totals.fetchTotal())).toBe(amount + tax);
});

test("the customer is asked only for what was added to a paid ticket", () => {
  const { dispatch } = open({});
  dispatch(setCartItems([paid, line]));
  expect(dispatch(totals.fetchShownTotals()).cart).toBe(line.TOTAL);
});

test("a tip that the ticket has already counts once", () => {
  const { dispatch } = open({ items: [tip, { ...tip, ID: 2, DATE_PAYED: 1 }] });
  expect(dispatch(totals.fetchTotalTipAmount())).toBe(200);
});

test("the points of the ticket's rewards count only where rewards cost points", () => {
  const { fiveOff, freeCookie } = exampleRedeemRules;
  const { dispatch } = open({ redeemRules: [fiveOff, freeCookie, { ...fiveOff, ID: 99 }] });
  dispatch(updateShop({ redeemRules: [fiveOff, freeCookie] }));
  expect(dispatch(totals.fetchRewardSourcePointAmount())).toBe(0);
  dispatch(updateShop({ settings: { ADVANCED_LOYALTY_ENABLED: "1" } }));
  expect(dispatch(totals.fetchRewardSourcePointAmount())).toBe(fiveOff.POINT_AMOUNT + freeCookie.POINT_AMOUNT);
});
