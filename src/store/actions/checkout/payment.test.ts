import { createCardToken } from "@/backoffice/cardProcessor";
import { updateCartItem } from "@/pricing/cart";
import { fetchTicketDiscount } from "@/pricing/lines";
import { exampleRawCard } from "@/records/examples/customers";
import { exampleAutoGratuityRule, exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";

const { latte, pancakes } = exampleProducts;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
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

/** A keyed card: its payment is made, and waits for the tip. */
async function openCardTip() {
  const checkout = openCheckout();
  const TOTAL = checkout.actions.fetchTotal();
  checkout.actions.updateSourceType("CARD_NOT_PRESENT");
  await checkout.actions.chargeKeyedCard(exampleRawCard(), "", () => false);
  const intent = checkout.getState().checkout.stripePaymentIntent!;
  const charged = () => demo.office.intents.get(intent.id)!.amount;
  return { ...checkout, TOTAL, charged, intent };
}

test("a tip is charged once, whoever sends it", async () => {
  const { actions, charged, source, TOTAL } = await openCardTip();
  const first = actions.processTip(300);
  expect(actions.processTip(500)).toBe(first);
  await first;
  expect([charged(), source().AMOUNT, source().AMOUNT_TIP]).toEqual([TOTAL + 300, TOTAL + 300, 300]);
});

test("a tip that the card refuses stops the sale, and adds nothing to it", async () => {
  const { actions, getState, source, TOTAL } = await openCardTip();
  demo.faults.add({ kind: "refuse", path: "terminal/tip", count: 1 });
  await expect(actions.processTip(300)).rejects.toMatchObject({ code: "PAYMENT_DECLINED" });
  expect(getState().checkout).toMatchObject({ step: "ERROR", errorCode: "PAYMENT_DECLINED", items: [] });
  expect(source().AMOUNT).toBe(TOTAL);
});

test("a confirmation whose reply is lost is looked up", async () => {
  const { actions, getState, intent } = await openCardTip();
  demo.faults.add({ kind: "unreachable", path: "terminal/confirm", count: 1 });
  await expect(actions.processTip(0)).rejects.toThrow("Network request failed"); // not authorised
  demo.faults.add({ kind: "lose", path: "terminal/confirm", count: 1 });
  await actions.processTip(0);
  expect(getState().checkout.stripePaymentIntent).toMatchObject({ id: intent.id, status: "requires_capture" });
});

test("a charge whose answer is lost is taken back, although the next try is refused", async () => {
  const { actions, getState } = openRegister(demo);
  const path = "terminal/checkout/manual/confirm";
  for (const kind of ["lose", "refuse"] as const) demo.faults.add({ kind, path, count: 1 });
  const { token } = await createCardToken(exampleRawCard());
  await expect(actions.chargeCard("tick_1", path, { AMOUNT: 500, CARD: { token: token!.id } })).rejects.toBeTruthy();
  const { status, id } = demo.office.intents.list().at(-1)!;
  expect(status).toBe("requires_capture");
  actions.leaveSale("tick_1");
  await until(() => demo.office.intents.get(id)!.status === "canceled");
  await until(() => getState().offline.journal.length === 0);
});

test("a tip that gets no answer is no decline", async () => {
  const { actions, getState } = await openCardTip();
  demo.faults.add({ kind: "unreachable", path: "terminal/tip" });
  await actions.applyTip(300);
  const error = { message: "Network request failed" };
  expect(getState().checkout).toMatchObject({ step: "ERROR", errorCode: null, error });
});

test("the bank's answer for a sale that another register has ended doesn't land on the next one", async () => {
  const { actions, getState, intent } = await openCardTip();
  const status = () => demo.office.intents.get(intent.id)!.status;
  const release = demo.faults.add({ kind: "hold", path: "terminal/confirm" });
  const asked = jest.spyOn(globalThis, "fetch");
  actions.applyTip(300);
  const confirming = () => asked.mock.calls.findIndex(([url]) => String(url).endsWith("terminal/confirm"));
  while (confirming() < 0) await new Promise(setImmediate);
  actions.leaveCheckout();
  release();
  await until(() => status() === "canceled");
  await demo.ask("GET", `stripe/payment/${intent.id}`);
  expect(getState().checkout).toMatchObject({ step: "TYPE", stripePaymentIntent: null, items: [] });
  asked.mockRestore();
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
