import { HOUR, MINUTE } from "@/records/common";
import { examplePatrons } from "@/records/examples/customers";
import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { LocationSettings } from "@/records/settings";
import { setRunning } from "@/running";
import { showSale } from "@/store/actions/devices/display";
import { noteSignOfLife } from "@/store/signsOfLife";
import type { CheckoutState } from "@/store/slices/checkout";
import { type Demo, startDemo } from "../../demo/server";
import { allAnswered } from "../../tests/allAnswered";
import { openRegister } from "../../tests/openRegister";
import { takeAnswer } from "./displayAnswers";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const regular = { ...examplePatrons(1)[0]!, POINTS: 100 };
const { fiveOff } = exampleRedeemRules;
const SIMPLE = { ADVANCED_LOYALTY_ENABLED: "0" };

interface Sale {
  checkout?: Partial<CheckoutState>;
  settings?: LocationSettings;
  screen?: string;
}

/** Two lattes of $5.14 for a regular, at the choice of payment. */
function openSale({ checkout, settings, screen = "Checkout" }: Sale = {}) {
  setRunning({ contentContainer: { getCurrentRoute: () => ({ name: screen }), goBack() {} } as never });
  const register = openRegister(demo, { settings });
  const { actions, dispatch } = register;
  actions.updateShop({ redeemRules: [fiveOff] });
  for (const _ of [1, 2]) actions.addCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateCheckout({ step: "PAYMENT", patron: regular, ...checkout });
  return { ...register, answer: (KEY: string, VALUE?: unknown) => dispatch(takeAnswer({ KEY, VALUE })) };
}

test("a guest who signs in and leaves without an order is forgotten, and one who is being served is not", async () => {
  jest.useFakeTimers({ doNotFake: ["nextTick", "setImmediate", "queueMicrotask"] });
  setRunning({ contentContainer: { getCurrentRoute: () => ({ name: "Cart" }) } as never });
  const { dispatch, getState, actions } = openRegister(demo);
  const signIn = () => dispatch(takeAnswer({ KEY: "patron", VALUE: regular.PHONE }));
  const guest = () => [getState().checkout.patron?.ID, getState().ticket.accountID, getState().ticket.phone];
  const known = [regular.ID, regular.ACCOUNT_ID, regular.PHONE];
  await signIn();
  actions.updateCartTax(false);
  for (const _ of [1, 2, 3]) {
    jest.advanceTimersByTime(110_000);
    noteSignOfLife(); // the cashier looks for what they want
  }
  expect(guest()).toEqual(known);
  jest.advanceTimersByTime(2 * MINUTE);
  expect([...guest(), getState().cart.tax]).toEqual([undefined, null, null, true]);

  await signIn();
  actions.addCartLine(exampleLine());
  jest.advanceTimersByTime(HOUR);
  expect(guest()).toEqual(known);
  jest.useRealTimers();
});

const freeItem = { product: {}, amount: 514 };

test.each<[string, string, unknown, Sale]>([
  ["a signature after its step", "signed", undefined, { checkout: { step: "PROCESSING" } }],
  ["a card payment after its step", "payment", { id: "pi_1" }, {}],
  ["a tip before its step", "tip", 100, {}],
  ["a tip below nothing", "tip", -100, { checkout: { step: "TIP" } }],
  ["a tip that is a text", "tip", "100", { checkout: { step: "TIP" } }],
  ["a reward outside checkout", "advanced_loyalty", { id: 1 }, { checkout: { step: "TYPE" }, screen: "Cart" }],
  ["a reward while a card is asked for", "advanced_loyalty", { id: 1 }, { checkout: { step: "CARD" } }],
  ["a reward while rewards are off", "advanced_loyalty", { id: 1 }, { settings: { REWARDS_ENABLED: "0" } }],
  ["a made-up reward", "advanced_loyalty", { rule: JSON.stringify({ ...fiveOff, ID: 9 }) }, {}],
  ["a garbled reward", "advanced_loyalty", { rule: "{" }, {}],
  [
    "too few points",
    "simple_loyalty",
    freeItem,
    { settings: SIMPLE, checkout: { patron: { ...regular, POINTS: 99 } } },
  ],
  ["a missing phone", "patron", undefined, {}],
  ["a claim of nobody", "claimed_points", {}, { checkout: { step: "RECEIPT", ticket: exampleTicket() } }],
  ["an unknown key", "constructor", null, {}],
])("%s changes nothing", async (_, key, value, sale) => {
  const { answer, getState } = openSale(sale);
  const before = getState();
  await answer(key, value);
  expect(getState()).toBe(before);
});

describe("a tip that the display sends", () => {
  const now = jest.spyOn(Date, "now");
  let endShow = () => {};
  afterEach(() => endShow());
  afterAll(() => now.mockRestore());
  const wait = (seconds: number) => now.mockReturnValue(Date.now() + 1000 * seconds);

  /** A keyed card of $10.28 each time. The display hears the question a second later. */
  async function openTip() {
    const { actions, getState, answer } = openSale();
    actions.mergeDeviceSettings({ IS_FRONT_FACING_HOST_DEVICE: "1" });
    endShow = showSale();
    const ask = async () => {
      actions.updateCheckout({ step: "TIP", isProcessing: false });
      actions.updateSourceType("OTHER_CARD");
      await actions.settleTip({ tell: async () => {}, confirm: async () => true });
    };
    await ask();
    return {
      answer,
      async noTip() {
        await actions.applyTip(0);
        await allAnswered();
      },
      async nextCustomer() {
        actions.leaveCheckout();
        for (const _ of [1, 2]) actions.addCartLine(exampleLine());
        actions.prepareTicket();
        await ask();
      },
      tips: () => getState().ticket.sources.map(({ AMOUNT_TIP }) => AMOUNT_TIP),
    };
  }

  test("ten seconds late, on a line of a second each way, isn't charged to the next customer", async () => {
    const { answer, noTip, nextCustomer, tips } = await openTip();
    wait(3);
    await noTip(); // the customer chose at that moment, on the display
    wait(8);
    await nextCustomer();
    wait(4);
    await answer("tip", 617);
    expect(tips()).toEqual([]);
    wait(1); // the next one chooses
    await answer("tip", 100);
    expect(tips()).toEqual([100]);
  });

  test.each([
    ["who has answered", 5, ({ answer }: Tip) => answer("tip", 0)],
    ["whose answer would have come by now", 13, ({ noTip }: Tip) => noTip()],
  ])("is taken at once from the customer after one %s", async (_, pause, end) => {
    const tip = await openTip();
    await end(tip);
    wait(pause);
    await tip.nextCustomer();
    wait(3);
    await tip.answer("tip", 100);
    expect(tip.tips()).toEqual([100]);
  });
  type Tip = Awaited<ReturnType<typeof openTip>>;
});

test("the register works out the free item itself, and gives it once", async () => {
  const { answer, getState } = openSale({ settings: SIMPLE });
  await Promise.all([1, 2].map(() => answer("simple_loyalty", { ...freeItem, amount: 1028 })));
  expect(getState().ticket.sources).toMatchObject([{ TYPE: "REWARD", AMOUNT: 514 }]);
});

test("a rule gives what the register's own copy of it says", async () => {
  const { answer, actions } = openSale();
  await answer("advanced_loyalty", { rule: JSON.stringify({ ...fiveOff, AMOUNT: 900 }) });
  expect(actions.fetchTotalLoyaltyDiscount()).toBe(500);
});

test("a tip can't overdraw a gift card", async () => {
  const { answer, actions, getState } = openSale({ checkout: { step: "TIP", giftcard: { BALANCE: 600 } as never } });
  actions.updateCheckoutSource({ ...getState().checkout.source, TYPE: "E_GIFT_CARD", AMOUNT: 500 });
  await answer("tip", 101);
  expect(getState().checkout.items).toEqual([]);
  await answer("tip", 100);
  expect(getState().ticket.sources).toMatchObject([{ AMOUNT: 600, AMOUNT_TIP: 100 }]);
});

test("a card payment of the customer's side makes the card step look at once", async () => {
  const { answer, getState } = openSale({ checkout: { step: "CARD" } });
  await answer("payment", { id: "pi_1" });
  expect(getState().checkout).toMatchObject({
    source: { CONTENT: "pi_1" },
    stripePaymentIntent: { id: "pi_1" },
    paymentCheck: expect.stringMatching(/^\w{24}$/),
  });
});
