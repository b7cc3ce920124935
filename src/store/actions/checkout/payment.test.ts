import { updateCartItem } from "@/pricing/cart";
import { fetchTicketDiscount } from "@/pricing/lines";
import { exampleAutoGratuityRule, exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";

const { latte, pancakes } = exampleProducts;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

type Settings = Parameters<typeof openRegister>[1];

/** A register in checkout, with two lines in the cart. */
function openCheckout(options?: Settings) {
  const register = openRegister(demo, options);
  const { actions, getState } = register;
  for (const product of [latte, pancakes]) actions.putCartLine(exampleLine(product));
  actions.prepareTicket();
  actions.updateTicketType(1);
  const pay = (type: "CASH" | "REWARD" | "CARD_PRESENT", amount: number, content: number | string = amount) => {
    actions.updateSourceType(type);
    actions.updateSourceAmount(amount);
    actions.updateSourceContent(content);
    return actions.processSource();
  };
  return { ...register, pay, step: () => getState().checkout.step, source: () => getState().checkout.source };
}

test("a split payment asks for what is left, and completes the sale with the last tender", async () => {
  const { actions, getState, pay, step, source } = openCheckout();
  const total = actions.fetchTotal();
  actions.updateTicketAccountID(demo.office.patrons.find(({ POINTS }) => POINTS >= 100)!.ACCOUNT_ID);
  await pay("REWARD", 100, latte.ID);
  expect([step(), source()]).toMatchObject(["PAYMENT", { TYPE: null, AMOUNT: total - 100 }]);
  await pay("CASH", total - 101);
  expect([step(), source().AMOUNT]).toEqual(["SPLIT", 1]);
  const last = [pay("CASH", 1, 20), actions.processSource()]; // the customer's side can send it, too
  await Promise.all(last);
  expect(step()).toBe("RECEIPT");
  expect(actions.isChangeRequired()).toBe(19);
  expect(getState().checkout.ticket?.PAYMENT_INTENT.PAYMENTS).toHaveLength(3);
});

test("refuses a payment that is more than what is due", async () => {
  const { actions, pay, step } = openCheckout();
  await pay("CASH", actions.fetchTotal() + 1);
  expect(step()).toBe("ERROR");
});

test.each([
  ["CARD_PRESENT", 1000, 35],
  ["CARD_NOT_PRESENT", 1000, 61],
  ["CARD_NOT_PRESENT", 2350, 101],
  ["CARD_PRESENT", 0, 5],
] as const)("the fee of a %s payment of %d cents is %d", (type, amount, fee) => {
  const { actions } = openCheckout({ settings: { PASS_PROCESSING_FEES_POS: "1" } });
  actions.updateSourceType(type);
  actions.updateSourceAmount(amount);
  expect(actions.fetchProcessingFeeAmount()).toBe(fee);
});

test("taking a tender back returns to what is due, with its tip and its fee gone", async () => {
  const { actions, getState, pay, source } = openCheckout({ settings: { PASS_PROCESSING_FEES_POS: "1" } });
  const total = actions.fetchTotal();
  actions.updateSourceType("CARD_PRESENT");
  actions.updateSourceAmount(1000);
  actions.addCheckoutProcessingFee();
  actions.removeCheckoutProcessingFee();
  actions.addCheckoutProcessingFee();
  await actions.processTip(200);
  expect(source()).toMatchObject({ AMOUNT: 1235, AMOUNT_TIP: 200, ITEMS: [{ TYPE: "FEE" }, { TYPE: "TIP" }] });
  await pay("CARD_PRESENT", 1235, "pi_1");
  expect(source().AMOUNT).toBe(total - 1000);
  actions.popTicketSource();
  expect(source().AMOUNT).toBe(total);
  expect(getState()).toMatchObject({ ticket: { sources: [] }, checkout: { items: [] } });
  actions.popTicketSource();
  expect(source().AMOUNT).toBe(total);
});

test("a tip chosen before the payment raises it and leads on to the card; gift cards are tipped after", async () => {
  const { actions, step, source, getState } = openCheckout({ settings: { TIP_MODE: "BEFORE" } });
  const total = actions.fetchTotal();
  actions.updateSourceType("CARD_PRESENT");
  actions.startPreTippingFlow("CARD");
  await actions.processTip(150);
  expect([step(), source()]).toMatchObject(["CARD", { AMOUNT: total + 150, ITEMS: [] }]);
  expect(actions.fetchTotal()).toBe(total + 150);
  actions.updateSourceType("E_GIFT_CARD");
  actions.updateCheckoutStep("TIP");
  await actions.processTip(50);
  expect([step(), getState().checkout.isProcessing]).toEqual(["TIP", true]);
});

test("a reward that the cart has kept is the sale's again, a former sale's isn't", () => {
  const { actions, getState } = openCheckout();
  const { fiveOff, freeCookie } = exampleRedeemRules;
  const reward = fetchTicketDiscount({ redeemRule: fiveOff });
  actions.updateCartRedeemRules([fiveOff, freeCookie]);
  actions.changeCart((cart) => updateCartItem({ ...cart, discounts: [reward] }));
  actions.leaveCheckout(true);
  actions.prepareTicket();
  expect(getState().ticket).toMatchObject({ redeemRules: [fiveOff], discounts: [{ AMOUNT_ADJUSTED: 500 }] });
});

test("opening checkout again adds no second gratuity, and what is paid counts no more", () => {
  const { actions, getState, source } = openCheckout();
  actions.updateShop({ autoGratuityRules: [{ ...exampleAutoGratuityRule, ENABLED: 1, THRESHOLD: 0 }] });
  actions.prepareTicket();
  const { items } = getState().checkout;
  expect(items).toMatchObject([{ NAME: "Auto-Gratuity", TYPE: "TIP", OBJECT_ID: -98 }]);
  actions.prepareTicket();
  expect(getState().checkout.items).toHaveLength(1);
  expect(source()).toMatchObject({ AMOUNT: actions.fetchTotal(), AMOUNT_TIP: items[0]!.AMOUNT });
  actions.removeAutoGratuity();
  expect(source()).toMatchObject({ AMOUNT: actions.fetchTotal(), AMOUNT_TIP: 0 });
});
