import { exampleRawCard } from "@/records/examples/customers";
import { exampleLine } from "@/records/examples/tickets";
import { type Demo, startDemo } from "../../../../../demo/server";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

/** A keyed card: its payment is made, and waits for the tip. */
async function openCardTip(gratuity = 0) {
  const { actions, getState } = openRegister(demo);
  actions.putCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateTicketType(1);
  const TOTAL = actions.fetchTotal();
  if (gratuity) actions.addAutoGratuity(gratuity);
  actions.updateSourceType("CARD_NOT_PRESENT");
  await actions.chargeKeyedCard(exampleRawCard(), "", () => false);
  const intent = getState().checkout.stripePaymentIntent!;
  const charged = () => demo.office.intents.get(intent.id)!.amount;
  return { actions, getState, source: () => getState().checkout.source, TOTAL, charged, intent };
}

test("a tip is charged once, whoever sends it", async () => {
  const { actions, charged, source, TOTAL } = await openCardTip();
  const first = actions.processTip(300);
  expect(actions.processTip(500)).toBe(first);
  await first;
  expect([charged(), source().AMOUNT, source().AMOUNT_TIP]).toEqual([TOTAL + 300, TOTAL + 300, 300]);
});

test("who refuses the gratuity once the card is keyed in pays none, and a smaller tip is no more than that", async () => {
  for (const tip of [0, 100]) {
    const { actions, charged, source, TOTAL } = await openCardTip(400);
    expect(charged()).toBe(TOTAL + 400);
    actions.updateSourceTipAmount(0);
    actions.removeAutoGratuity();
    await actions.processTip(tip);
    expect([charged(), source().AMOUNT]).toEqual([TOTAL + tip, TOTAL + tip]);
  }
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
