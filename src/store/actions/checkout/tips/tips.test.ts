import { fetchTipLineItem } from "@/pricing/lines";
import { exampleEmployees } from "@/records/examples";
import { exampleRawCard } from "@/records/examples/customers";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleLine } from "@/records/examples/tickets";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import { setAsk } from "@/store/confirmAlert";
import type { CheckoutState } from "@/store/slices/checkout";
import { type Demo, startDemo } from "../../../../../demo/server";
import { allAnswered } from "../../../../../tests/allAnswered";
import { openRegister } from "../../../../../tests/openRegister";
import { until } from "../../../../../tests/until";
import { takeTip } from "../customerAnswers";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

interface Case {
  settings?: LocationSettings;
  deviceSettings?: DeviceSettings;
  checkout?: Partial<CheckoutState>;
  type?: number;
  /** Of the tip that the ticket has brought along. */
  given?: number;
  givenOnline?: boolean;
  /** With what it was given for: something has been added since. */
  isGivenPaid?: boolean;
  gratuity?: number;
  accepts?: boolean;
}

/** The tip step for a tender in cash, which needs no card. */
async function showTipStep(options: Case) {
  const {
    settings,
    deviceSettings,
    checkout,
    type = 1,
    given,
    givenOnline,
    isGivenPaid,
    gratuity,
    accepts = true,
  } = options;
  const { actions, getState, dispatch } = openRegister(demo, { settings, deviceSettings });
  actions.putCartLine(exampleLine());
  const online = givenOnline ? { TYPE: "PRE_TIP", NAME: "Tip" } : { NAME: "Pre-Authorized Tip" };
  const paid = isGivenPaid && { DATE_PAYED: 1 };
  if (given) actions.putCartLine({ ...fetchTipLineItem(given), ...online, ...paid });
  actions.prepareTicket();
  actions.updateTicketType(type);
  if (gratuity) actions.addAutoGratuity(gratuity);
  const total = actions.fetchTotal();
  actions.updateSourceType("CASH");
  actions.updateSourceContent(total);
  actions.updateCheckout({ step: "TIP", ...checkout });
  const told: string[] = [];
  const isAsked = await actions.settleTip({
    tell: async (_, message) => void told.push(message),
    confirm: async (_, message) => told.push(message) > 0 && accepts,
  });
  return { isAsked, told, total, actions, dispatch, getState, checkout: getState().checkout };
}

test.each<[string, Case]>([
  ["tips are switched off", { settings: { TIP_ENABLED: "0" } }],
  ["the tip came before the payment", { settings: { TIP_MODE: "BEFORE" }, checkout: { isTipped: true } }],
  ["the order is paid later", { type: exampleOrderTypes.table.ID, settings: { TABLE_SERVICE_EXTENDED_CAPTURE: "1" } }],
  ["there is a tip already", { given: 200 }],
  ["they have tipped online", { given: 200, givenOnline: true }],
  ["a gratuity was added", { gratuity: 100 }],
])("nobody is asked for a tip when %s", async (_, options) => {
  const { isAsked, checkout } = await showTipStep(options);
  expect([isAsked, checkout.step]).toEqual([false, "PROCESSING"]);
});

test.each<[string, Case]>([
  ["tips are wanted", {}],
  ["their tip online was for what is paid", { given: 200, givenOnline: true, isGivenPaid: true }],
  ["the suggestions can't be read", { settings: { TIP_OPTIONS: "15%" } }],
  ["more may be given than the gratuity", { gratuity: 100, settings: { ALLOW_TIP_ON_AUTO_GRATUITY: "1" } }],
])("the customer is asked when %s", async (_, options) => {
  const { isAsked, checkout } = await showTipStep(options);
  expect([isAsked, checkout.step]).toEqual([true, "TIP"]);
});

test("a gratuity that is refused goes, and the customer may give something else", async () => {
  const { isAsked, told, total, checkout, actions } = await showTipStep({ gratuity: 100, accepts: false });
  expect([isAsked, told]).toEqual([true, ["Automatic gratuity of $1.00 will be applied to this order."]]);
  expect(checkout).toMatchObject({ items: [], source: { AMOUNT: total - 100, AMOUNT_TIP: 0 } });
  expect(actions.fetchTotal()).toBe(total - 100);
});

test("a customer signs before the tip", async () => {
  const { isAsked, checkout } = await showTipStep({ deviceSettings: { SIGNATURE_SCREEN: "1" } });
  expect([isAsked, checkout.step]).toEqual([false, "SIGNATURE"]);
});

test("a digital gift card gives no more than it holds", async () => {
  const source = { TYPE: "E_GIFT_CARD", AMOUNT: 900, ITEMS: [] } as never;
  const withBalance = (BALANCE: number) => ({ checkout: { source, giftcard: { BALANCE } as never } });
  const { isAsked, actions } = await showTipStep(withBalance(1000));
  expect([isAsked, actions.fetchTipRoom()]).toEqual([true, 100]);
  expect((await showTipStep(withBalance(900))).isAsked).toBe(false);
});

test("a tip from the customer's side that is larger than its bill isn't charged while nobody confirms it", async () => {
  const { isAsked, actions, total, dispatch, getState } = await showTipStep({});
  await dispatch(takeTip(total + 1));
  expect([isAsked, getState().checkout.step, getState().ticket.sources]).toEqual([true, "TIP", []]);
  await dispatch(takeTip(total));
  expect(actions.fetchTotalTipAmount()).toBe(total);
});

test("a large tip that the cashier confirms only after its sale was left lands on no other", async () => {
  const { actions, total, dispatch, getState } = await showTipStep({});
  let sayYes = () => {};
  const end = setAsk(() => new Promise((resolve) => (sayYes = () => resolve(true))));
  const tipping = dispatch(takeTip(total + 1));
  actions.leaveCheckout();
  actions.prepareTicket();
  sayYes();
  await tipping;
  end();
  expect([getState().checkout.items, actions.fetchTotal()]).toEqual([[], total]);
});

/** `total` is what is due without it. */
function openSaleWithGratuity() {
  const { actions, getState } = openRegister(demo, { settings: {} });
  actions.putCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateTicketType(1);
  const total = actions.fetchTotal();
  actions.addAutoGratuity(300);
  return { actions, getState, total };
}

test("a keyed card whose gratuity is refused for a smaller tip isn't called declined, and pays no more", async () => {
  const { actions, getState, total } = openSaleWithGratuity();
  actions.updateSourceType("CARD_NOT_PRESENT");
  await actions.chargeKeyedCard(exampleRawCard(), "", () => false);
  actions.removeAutoGratuity();
  await actions.applyTip(100);
  await allAnswered();
  expect(getState().checkout.step).toBe("RECEIPT");
  expect(demo.office.tickets.list().at(-1)!.PAYMENT_INTENT.AMOUNT_PAYED).toBe(total + 100);
});

test("a gratuity that is refused on a gift card leaves what the card pays, and after Back no more than is due", async () => {
  const { actions, getState, total } = openSaleWithGratuity();
  actions.takeGiftCard({ ...demo.office.giftCards.get(1)!, BALANCE: 200 }, "number");
  actions.updateCheckoutStep("TIP");
  actions.removeAutoGratuity();
  expect(getState().checkout.source).toMatchObject({ AMOUNT: 200, AMOUNT_TIP: 0 });
  actions.undoTender();
  expect(getState().checkout.source).toMatchObject({ AMOUNT: total, AMOUNT_TIP: 0 });
});

test("a gratuity can be refused until the payments so far have paid into it", async () => {
  const { actions, getState, total } = openSaleWithGratuity();
  const pay = async (amount: number) => {
    actions.splitByAmount(amount);
    actions.updateSourceType("CASH");
    actions.updateSourceContent(amount);
    await actions.processSource();
    return actions.canRemoveAutoGratuity();
  };
  expect([await pay(total - 100), await pay(100), await pay(1)]).toEqual([true, true, false]);
  expect(getState().ticket.sources).toHaveLength(3);
});

test("a tip that a guest of a split sale has given stays theirs when the next one refuses the gratuity", async () => {
  const { actions, getState, total } = openSaleWithGratuity();
  actions.splitByAmount(500);
  actions.updateSourceType("CASH");
  actions.updateSourceContent(700);
  await actions.applyTip(200);
  await until(() => getState().checkout.step === "SPLIT");
  actions.removeAutoGratuity();
  expect(getState().ticket.sources).toMatchObject([{ AMOUNT: 700, AMOUNT_TIP: 200 }]);
  expect(getState().checkout.source.AMOUNT).toBe(total - 500);
});

test.each([
  ["BEFORE", "AFTER"],
  ["AFTER", "BEFORE"],
])("a sale that began with the tip %s the payment takes one card, though a manager chooses %s", async (from, to) => {
  const { actions, getState } = openRegister(demo, { settings: { TIP_MODE: from } });
  const payments = demo.office.intents.list().length;
  const keyIn = () => actions.chargeKeyedCard(exampleRawCard(), "", () => false);
  actions.putCartLine(exampleLine());
  actions.prepareTicket();
  actions.updateTicketType(1);
  const total = actions.fetchTotal();
  actions.updateSourceType("CARD_NOT_PRESENT");
  if (!actions.askForTipFirst("MANUAL_CARD")) await keyIn();

  actions.updateShop({ settings: { ...getState().shop.settings, TIP_MODE: to } });
  await actions.applyTip(200);
  if (from === "BEFORE") {
    expect(getState()).toMatchObject({ checkout: { step: "MANUAL_CARD" }, ticket: { sources: [] } });
    await keyIn();
    await actions.settleTip({ tell: async () => {}, confirm: async () => true });
  }
  await allAnswered();
  expect(getState().checkout.step).toBe("RECEIPT");
  expect(demo.office.intents.list().slice(payments)).toMatchObject([{ amount: total + 200, status: "succeeded" }]);
});

test.each(["at once", "from the queue", "with the kitchen's ticket"])(
  "sale and tip belong to whoever charged them, though the register has locked since: %s",
  async (way) => {
    const { actions, getState } = openRegister(demo);
    actions.updateEmployee(exampleEmployees.barista);
    actions.putCartLine(exampleLine());
    actions.prepareTicket();
    actions.updateTicketType(1);
    actions.updateEmployee(null);
    if (way === "with the kitchen's ticket") {
      await actions.fireTicket();
      await allAnswered();
    }
    actions.updateSourceType("CASH");
    actions.updateSourceContent(actions.fetchSourceAmount());
    if (way === "from the queue") actions.updateCheckoutOffline(true);
    actions.updateEmployee(exampleEmployees.manager);
    await actions.processSource();
    const sold = way === "from the queue" ? getState().offline.tickets : demo.office.tickets.list();
    expect(sold.at(-1)?.EMPLOYEE_ID).toBe(exampleEmployees.barista.ID);
  },
);
