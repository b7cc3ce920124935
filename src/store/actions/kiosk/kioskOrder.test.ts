/*
 * Takes a kiosk order from the card to its ticket against a demo back office with a demo reader,
 * and checks both what the kiosk believes and what the office holds. Before each test a fresh
 * server starts and long waits are shortened; afterwards the visit, the mocks, the faults and the
 * server are cleared away in that order. `openKiosk` gives a loaded kiosk with one line in its
 * cart; the tests then show the card step, act on the reader and make the ticket. Faults added to
 * the server lose, refuse or hold chosen requests, so that each test can stop the order at one
 * precise moment.
 */
import { setupKestrelTickets } from "@/backoffice/tickets";
import { systemAlert } from "@/platform/alert";
import { useReaderSdk as readerSdk } from "@/platform/readerSdk.web";
import { getKioskReward } from "@/pricing/rewards";
import type { Flag } from "@/records/common";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { Customization, Product, RedeemRule } from "@/records/menu";
import { onSignOfLife } from "@/store/signsOfLife";
import { sumOf } from "@/values/sum";
import type { Fault } from "../../../../demo/faults";
import { newcomers } from "../../../../demo/seed/customers";
import { type Demo, startDemo } from "../../../../demo/server";
import { allAnswered } from "../../../../tests/allAnswered";
import { openRegister } from "../../../../tests/openRegister";
import { until } from "../../../../tests/until";
import type { KioskCardVisit } from "./kioskCard";

// Jest lifts this call above the imports, so the store's own modules get the mocked alert as well,
// and `alerts` can read its calls.
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { latte, espresso } = exampleProducts;
const { priya } = newcomers;

let demo: Demo;
let visit: KioskCardVisit | undefined;
beforeEach(async () => {
  demo = await startDemo();
  // The pauses between two tries, and between two looks at a payment, are fifty times shorter here.
  for (const name of ["setTimeout", "setInterval"] as const) {
    // The real timer has to be fetched before the spy replaces it, or `hurry` would call itself
    // without end. A wait of 2500 ms becomes 50 and one of 1000 becomes 20; other delays pass
    // unchanged, so a timeout of another length keeps its meaning.
    const set = globalThis[name];
    const hurry = (work: () => void, ms = 0) => set(work, ms === 2500 || ms === 1000 ? ms / 50 : ms);
    jest.spyOn(globalThis, name).mockImplementation(hurry as never);
  }
  jest.spyOn(console, "log").mockImplementation(() => {});
});
afterEach(async () => {
  // The visit ends while the server still answers. Many tests have ended theirs already, so `end`
  // must bear being called twice.
  visit?.end();
  jest.restoreAllMocks();
  jest.mocked(systemAlert).mockClear();
  demo.faults.clear();
  await demo.close();
});

/** A kiosk without its screens, where a regular has chosen this. */
async function openKiosk(line = exampleLine(latte)) {
  // The order of these calls matters: the menu is loaded while the cart is still empty, as new
  // prices count only then, and the order gets its `unique` from `startKioskOrder` before anything
  // is added or paid.
  const { actions, getState } = openRegister(demo);
  setupKestrelTickets({ platform: "KIOSK" });
  actions.updateAuthCredentials({ kiosk: true });
  await actions.loadKiosk();
  actions.startKioskOrder(priya.FULL_NAME, priya.PHONE, priya);
  actions.addKioskItem(line);
  const told: string[] = [];
  const showCard = () => {
    // Emptied in place, not replaced: the tests have taken this very array out of `openKiosk`
    // once, and would go on reading an old one. Each visit thus starts with nothing told.
    told.length = 0;
    visit = actions.takeKioskCard({
      sdk: readerSdk(),
      onMessage: () => {},
      onDeclined: () => told.push("declined"),
      onLine: (isThere) => told.push(isThere ? "back" : "no line"),
      onPaid: () => told.push("paid"),
      onGiveUp: () => told.push("gave up"),
    });
    return visit;
  };
  const kiosk = () => getState().kiosk;
  // That the reader shows some payment isn't enough. After a second `showCard` it may still show
  // the former one, and a tap would then pay that.
  const asked = () => until(() => kiosk().payment && demo.reader().action?.payment === kiosk().payment?.id);
  return {
    actions,
    getState,
    kiosk,
    told,
    showCard,
    asked,
    async pay(...card: Parameters<ReturnType<Demo["reader"]>["tap"]>) {
      // A tap counts for the payment that the reader is showing, so it has to wait until the
      // reader was asked; returning before "paid" would let a test make the ticket without the
      // payment in the kiosk's state.
      showCard();
      await asked();
      demo.reader().tap(...card);
      await until(() => told.includes("paid"));
    },
    redeem(rule: RedeemRule) {
      // The amount is worked out from the cart as it is now, so a test has to add its lines before
      // it redeems.
      actions.updateKioskCartLoyaltyRule({ ID: rule.ID, AMOUNT: getKioskReward(rule, kiosk()) });
    },
  };
}

/**
 * In the order in which the payments were made: the tests read the first at 0 and a second one at
 * 1.
 */
const statuses = () => demo.office.intents.list().map(({ status }) => status);
const tickets = () => demo.office.tickets.list();
const payments = () => tickets().flatMap(({ PAYMENT_INTENT }) => PAYMENT_INTENT.PAYMENTS);
const alerts = () => jest.mocked(systemAlert).mock.calls.map(([title]) => title);
/**
 * Spread into a fault, this hits the next creation of a ticket and no later one, so a repeat gets
 * through.
 */
const creation = { method: "POST", path: "tickets", count: 1 };

describe("the card", () => {
  test.each([
    ["the same cart goes on with it", null, ["requires_capture"]],
    ["a larger cart cancels it and asks again", espresso, ["canceled", "requires_payment_method"]],
  ])('has paid just as the customer went "Back": %s', async (_, more, expected) => {
    const { actions, showCard, asked, told, kiosk } = await openKiosk();
    showCard();
    await asked();
    // The visit ends before the tap, so nobody is listening when the card pays; the next visit has
    // to find that out from the payment itself.
    visit?.end();
    demo.reader().tap();
    if (more) actions.addKioskItem(exampleLine(more));
    showCard();
    // The two cases end differently: the same cart is told "paid", while the larger one has a
    // second payment that waits for a card.
    await until(() => told.includes("paid") || (statuses().length === 2 && kiosk().payment));
    expect([statuses(), told]).toEqual([expected, more ? [] : ["paid"]]);
  });

  test("shows that somebody is there, though they touch only the reader", async () => {
    const { showCard, asked, told } = await openKiosk();
    const noteLife = jest.fn();
    const stop = onSignOfLife(noteLife);
    showCard();
    await asked();
    // Merely asking for the card is the kiosk's own doing and must not count as a customer; the
    // declined card is the first thing that somebody did.
    expect(noteLife).not.toHaveBeenCalled();
    demo.reader().decline();
    await until(() => told.includes("declined"));
    expect(noteLife).toHaveBeenCalled();
    stop();
  });

  test("a payment that is made only after its visit is cancelled, and doesn't replace the paid one", async () => {
    const { showCard, pay, kiosk } = await openKiosk();
    // The office makes the payment but holds back its answer, so the kiosk doesn't know of it yet.
    // With a count of 1, the second visit's request is answered at once and overtakes it.
    const answer = demo.faults.add({ kind: "hold", path: "terminal/checkout/wifi/v2", count: 1 });
    showCard();
    await until(() => statuses().length === 1);
    await pay();
    answer();
    await until(() => statuses()[0] === "canceled");
    expect(kiosk().payment?.id).toBe(demo.office.intents.list()[1]!.id);
  });

  test.each<Fault>([
    { kind: "refuse", path: "terminal/checkout/wifi/v2" },
    { kind: "refuse", path: "terminal/process" },
    { kind: "lose", path: "terminal/process" },
  ])("is given up after eleven tries, with nothing left open: $kind $path", async (fault) => {
    const { showCard, told } = await openKiosk();
    demo.faults.add({ ...fault, count: 12 });
    showCard();
    await until(() => told.length);
    // Twelve faults less eleven tries leaves one, which proves the number of tries. A count of
    // exactly eleven couldn't show whether a twelfth was made.
    expect([told, demo.faults.list()[0]?.count]).toEqual([["gave up"], 1]);
    expect(statuses().filter((status) => status !== "canceled")).toEqual([]);
  });

  test("is asked for once the line is back, however long that takes", async () => {
    const { showCard, asked, told } = await openKiosk();
    // Twenty failures are more than the eleven tries after which refusals end the visit: a missing
    // line must not use them up. The customer is still told of it once, not at every try.
    demo.faults.add({ kind: "unreachable", path: "terminal/checkout/wifi/v2", count: 20 });
    showCard();
    await asked();
    expect(told).toEqual(["no line", "back"]);
  });

  test("has paid while nothing could be read: no second payment is made, and the order is, though its customer has gone", async () => {
    const { actions, getState, kiosk, showCard, asked, told } = await openKiosk();
    showCard();
    await asked();
    visit?.end();
    // The card pays 514 for the latte and 150 as a tip after the visit has ended, and from the
    // next line on no read of the payment succeeds.
    demo.reader().tap("tipping", 150);
    demo.faults.add({ kind: "unreachable", path: "stripe/payment/*" });
    showCard();
    await until(() => told.includes("no line"));
    visit?.end();
    expect(statuses()).toEqual(["requires_capture"]);
    // The kiosk is emptied at once, while `endPayment` works on with the order as it was before
    // the reset. It keeps reading until the line is back, since failures that aren't refusals
    // don't count against its tries.
    actions.endKioskOrder();
    expect(kiosk()).toMatchObject({ name: null, phone: null, patron: null, cart: [], payment: null });
    actions.startKioskOrder("Next", null, null);
    demo.faults.clear();
    // The journal is empty only when the former order is settled, so the checks below don't run
    // ahead of it.
    await until(() => getState().offline.journal.length === 0);
    expect(tickets()).toMatchObject([{ NAME: priya.FULL_NAME, ACCOUNT_ID: priya.ACCOUNT_ID }]);
    expect([payments(), statuses()]).toMatchObject([[{ AMOUNT: 664, AMOUNT_TIP: 150 }], ["succeeded"]]);
    // The former order's ticket must not land in the state of the customer who now stands there.
    expect(kiosk()).toMatchObject({ name: "Next", ticket: null, unconfirmed: null });
  });

  test.each([
    ["has paid for a smaller cart", true, espresso],
    ["has paid for a larger cart", true, null], // the rest would be no tip
    ["has not paid", false, espresso],
  ])("%s when the order is given up: the money is released, through an outage, too", async (_, isPaid, added) => {
    const { actions, showCard, asked, kiosk } = await openKiosk();
    actions.addKioskItem(exampleLine(espresso));
    showCard();
    await asked();
    // The cart changes after this, so 866 is on the card for a latte and an espresso while the
    // cart comes to something else. `endPayment` compares the two and cancels unless they agree or
    // the tip was given on the reader.
    visit?.end();
    if (isPaid) demo.reader().tap();
    if (added) actions.addKioskItem(exampleLine(added));
    else actions.removeKioskItem(kiosk().cart[0]!);
    // The first three requests fail, so the hold goes only if the cancelling is repeated after the
    // order has left the screen.
    demo.faults.add({ kind: "unreachable", path: "terminal/cancel", count: 3 });
    actions.endKioskOrder();
    await until(() => statuses()[0] === "canceled");
    expect(tickets()).toEqual([]);
  });

  test("a hold that a restart has left behind is released with the next load", async () => {
    const { pay, getState } = await openKiosk();
    await pay();
    // A second register with nothing but the first one's journal stands for the restarted tablet.
    // That journal has a payment but no order to send, so the money is released, not captured.
    const { actions } = openRegister(demo);
    actions.updateOffline({ journal: getState().offline.journal });
    await actions.loadKiosk();
    await until(() => statuses()[0] === "canceled");
    await allAnswered(); // or the next test reads what this register has to say
  });
});

describe("the ticket", () => {
  test.each(["lose", "unreachable", "refuse", "garble"] as const)(
    'is made once, with the first tip, by "Try Again" after %s',
    async (kind) => {
      const { actions, pay, getState } = await openKiosk();
      await pay("overcapture");
      demo.faults.add({ kind, ...creation });
      // The second call comes while the first is under way, so `oneAtATime` hands it the same
      // promise: both get one outcome, and the tip of 300 is dropped.
      const outcomes = await Promise.all([actions.createKioskTicket(100), actions.createKioskTicket(300)]);
      // Even a refusal ends up unconfirmed here, as the order has a card payment, no reward and no
      // product that is sold out. That state has its own screen, hence no alert.
      expect([outcomes, alerts()]).toEqual([["unconfirmed", "unconfirmed"], []]);
      expect(await actions.retryKioskTicket()).toBe("confirmed");
      actions.endKioskOrder();
      // 514 for the latte and the first tip of 100: the repeat sends the stored ticket and doesn't
      // describe the order anew.
      expect(payments()).toMatchObject([{ TYPE: "CARD_PRESENT", AMOUNT: 614, AMOUNT_TIP: 100 }]);
      expect([statuses(), getState().offline]).toMatchObject([["succeeded"], { journal: [], paymentIntents: [] }]);
    },
  );

  test.each([
    ["lose", false, "confirmed", "succeeded", 2],
    ["unreachable", true, "unconfirmed", "requires_capture", 2],
    ["unreachable", false, "open", "canceled", 1],
  ] as const)('"Back" after %s (look-up fails: %s) leaves it %s', async (kind, isBlind, outcome, status, lines) => {
    const { actions, pay, kiosk } = await openKiosk();
    await pay("tipping", 150);
    demo.faults.add({ kind, ...creation });
    await actions.createKioskTicket(0);
    // The look-up has a path of its own, so it can fail apart from the creation. Not knowing
    // whether there is a ticket, the kiosk must neither cancel the payment nor open the cart.
    if (isBlind) demo.faults.add({ kind: "refuse", path: "tickets/*" });
    expect(await actions.withdrawKioskTicket()).toBe(outcome);
    await until(() => statuses()[0] === status);
    // The tip from the reader lies in the cart as a line of its own, which makes two. Reopening
    // takes it out together with `deviceTip`, as the next payment may bring another tip.
    expect([kiosk().cart.length, kiosk().deviceTip]).toEqual([lines, lines === 2]);
    if (outcome === "confirmed") expect(payments()).toMatchObject([{ AMOUNT: 664, AMOUNT_TIP: 150 }]);
  });

  test("that is still being made when its customer has gone leaves the next one's order alone", async () => {
    const { actions, pay, kiosk } = await openKiosk();
    await pay("overcapture");
    const answer = demo.faults.add({ kind: "hold", ...creation });
    const making = actions.createKioskTicket(100);
    // A fault leaves the list once it is used up, so from here on the request is known to have
    // reached the server and to be waiting there.
    await until(() => demo.faults.list().length === 0);
    actions.endKioskOrder();
    actions.startKioskOrder("Next", null, null);
    answer();
    await making;
    await until(() => statuses()[0] === "succeeded");
    expect(payments()).toMatchObject([{ AMOUNT: 614, AMOUNT_TIP: 100 }]);
    expect(kiosk()).toMatchObject({ name: "Next", ticket: null, unconfirmed: null });
  });

  test("that nobody has begun to make when its customer has gone is made with the tip that they gave on the reader", async () => {
    const { actions, pay } = await openKiosk();
    await pay("tipping", 150);
    actions.endKioskOrder();
    // Waits for either end, captured or cancelled, so that a wrong one shows up in the comparison
    // below and not as a timeout.
    await until(() => statuses()[0] !== "requires_capture");
    expect([payments(), statuses()]).toMatchObject([[{ AMOUNT: 664, AMOUNT_TIP: 150 }], ["succeeded"]]);
  });

  test("one that was given up and arrives after all doesn't make the customer pay twice", async () => {
    const { actions, pay, kiosk } = await openKiosk();
    await pay();
    demo.faults.add({ kind: "unreachable", ...creation });
    await actions.createKioskTicket(0);
    // Copied before the withdrawal, which sets `unconfirmed` to null.
    const late = { ...kiosk().unconfirmed, PLATFORM: "KIOSK" };
    // Keeps the first payment held, although the kiosk has given it up, so that the late ticket
    // can still capture it.
    demo.faults.add({ kind: "unreachable", path: "terminal/cancel" });
    await actions.withdrawKioskTicket();
    await demo.ask("POST", "tickets", late);
    demo.faults.clear();
    await pay();
    // The order has kept its `unique`, so the office answers with the late ticket. `confirm` sees
    // that another payment paid for it and cancels the second one.
    expect(await actions.createKioskTicket(0)).toBe("confirmed");
    await until(() => statuses()[1] === "canceled");
    expect([tickets().length, statuses()[0]]).toEqual([1, "succeeded"]);
  });

  test("an order that costs nothing reaches the kitchen, also without a name and an account", async () => {
    const water: Product = { ...espresso, PRICE: 0 };
    const { actions, showCard, told } = await openKiosk(exampleLine(water));
    // The phone number stays, so an account is still searched for and then asked for; the fault
    // below makes that fail, and the ticket goes out with null.
    actions.updateKiosk({ name: "", patron: null });
    showCard();
    await until(() => told.includes("paid"));
    demo.faults.add({ kind: "unreachable", path: "terminal/patron" });
    expect(await actions.createKioskTicket(0)).toBe("confirmed");
    expect(tickets()).toMatchObject([{ NAME: "", ACCOUNT_ID: null, DATE_SENT: expect.any(Number) }]);
    // With nothing to charge and no reward there would be no source at all, so a cash source of 0
    // stands in, and no card payment is ever made.
    expect([payments(), statuses()]).toMatchObject([[{ TYPE: "CASH", AMOUNT: 0, CONTENT: 0 }], []]);
  });

  test("of a product that sold out at the last moment isn't made, and the customer gets their money and the cart back", async () => {
    const { actions, pay, kiosk } = await openKiosk();
    await pay("tipping", 150);
    // Sold out only after the card has paid, so it is the creation of the ticket that is refused,
    // not the checkout before it.
    demo.office.products.put({ ...latte, INVENTORY: 0 });
    expect(await actions.createKioskTicket(0)).toBe("open");
    const text = expect.stringContaining("left of: Latte. You have not paid");
    expect(jest.mocked(systemAlert).mock.calls).toEqual([["Product Out Of Stock", text]]);
    await until(() => statuses()[0] === "canceled");
    expect([kiosk().cart.length, kiosk().deviceTip, kiosk().unconfirmed]).toEqual([1, false, null]);
  });

  test("whose points were spent at the counter meanwhile can be paid without them, and only once", async () => {
    const { actions, redeem, pay, kiosk } = await openKiosk();
    actions.addKioskItem(exampleLine(espresso));
    redeem(exampleRedeemRules.freeCoffee);
    // The reward costs 60 points, so 59 is one too few; the kiosk still goes by the points it knew
    // when the order began.
    demo.office.patrons.put({ ...priya, POINTS: 59 });
    await pay("overcapture");
    expect(await actions.createKioskTicket(0)).toBe("open");
    expect(kiosk()).toMatchObject({ unconfirmed: null, cartLoyaltyRule: null });
    await pay("overcapture");
    expect(await actions.createKioskTicket(0)).toBe("confirmed");
    // The first payment had the reward taken off and was released. The second is for the full
    // cart: 514 for the latte and 352 for the espresso.
    expect([statuses(), payments()]).toMatchObject([["canceled", "succeeded"], [{ AMOUNT: 866 }]]);
  });

  test("paid by points alone: a refusal opens the cart again, a lost answer waits, and the points go once", async () => {
    const { actions, redeem } = await openKiosk();
    redeem(exampleRedeemRules.freeCoffee);
    demo.office.patrons.put({ ...priya, POINTS: 59 }); // spent at the counter meanwhile
    // Without a card payment, a refusal means that nothing was taken, so the order is open again
    // with its reward kept. That is why the next try needs no second `redeem`.
    expect(await actions.createKioskTicket(0)).toBe("open");
    demo.office.patrons.put(priya);
    demo.faults.add({ kind: "lose", ...creation });
    expect(await actions.createKioskTicket(0)).toBe("unconfirmed");
    expect(await actions.retryKioskTicket()).toBe("confirmed");
    // The lost answer belonged to a ticket that was made, and the repeat carries the same
    // `UNIQUE_ID`: 60 points go, not 120.
    expect(demo.office.patrons.get(priya.ID)?.POINTS).toBe(priya.POINTS - 60);
  });
});

test("a reward shrinks with the line that it was taken on, never grows, and goes when it is worth nothing", async () => {
  const line = exampleLine(latte);
  // Keeps the ID of the first line, so `updateKioskItem` changes that line even when the product
  // becomes another.
  const times = (QUANTITY: number, product: Product = latte) => ({ ...exampleLine(product), ID: line.ID, QUANTITY });
  const { actions, redeem, kiosk } = await openKiosk(times(10));
  redeem(exampleRedeemRules.tenPercent);
  // The steps build on each other: taken on ten lattes, the reward falls to 51 with one, stays at
  // 51 when there are ten again, and is dropped once the line costs nothing.
  const rewards = [times(1), times(10), times(1, { ...espresso, PRICE: 0 })].map((changed) => {
    actions.updateKioskItem(changed);
    return kiosk().cartLoyaltyRule?.AMOUNT;
  });
  expect(rewards).toEqual([51, 51, undefined]);
});

test("what sells out or goes from the menu while it lies in the cart is named, and no price changes", async () => {
  const { actions, kiosk } = await openKiosk({ ...exampleLine(latte), QUANTITY: 2 });
  actions.addKioskItem(exampleLine(espresso));
  const change = (product: Product) => demo.office.products.put({ ...product, PRICE: 999 });
  // Each change stays in the office for the next round: two lattes are covered by a stock of 2 but
  // not of 1, and the espresso then joins the latte in the list.
  for (const [product, expected] of [
    [{ ...latte, INVENTORY: 2 }, []],
    [{ ...latte, INVENTORY: 1 }, ["Latte"]],
    [{ ...espresso, KIOSK_ENABLED: 0 as const }, ["Latte", "Espresso"]],
  ] as const) {
    change(product);
    expect(await actions.findSoldOut()).toEqual(expected);
  }
  expect(kiosk().products.find(({ ID }) => ID === latte.ID)).toMatchObject({ PRICE: latte.PRICE, INVENTORY: 1 });
  demo.faults.add({ kind: "unreachable", path: "product/*" });
  // A stock that can't be read holds nobody up; the office still refuses the ticket if something
  // is gone.
  expect(await actions.findSoldOut()).toEqual([]);
});

test("new prices count only while the cart is empty; a broken answer keeps the menu", async () => {
  const { actions, kiosk, getState } = await openKiosk();
  const price = () => kiosk().products.find(({ ID }) => ID === espresso.ID)?.PRICE;
  demo.office.products.put({ ...espresso, PRICE: 999 });
  await actions.loadKiosk();
  expect(price()).toBe(espresso.PRICE);

  actions.endKioskOrder();
  // The reply claims success and is wrong only in its shape, so it is the check of its contents
  // that has to reject it before any of it reaches the state.
  const broken = { success: true, data: { ...kiosk(), location: { CATEGORIES: [{ ID: 1 }] } } };
  jest.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response(JSON.stringify(broken)));
  await expect(actions.loadKiosk()).rejects.toThrow();
  expect(price()).toBe(espresso.PRICE);
  actions.updateSettings({ PASS_PROCESSING_FEES_POS: "1" }); // as the tablet last knew it as a register
  await actions.loadKiosk();
  expect([price(), getState().shop.settings.PASS_PROCESSING_FEES_POS]).toEqual([999, "0"]);
});

test("only what a customer can choose alone is offered, with the options that are switched on", async () => {
  const { saladBar, catering, espresso } = exampleProducts;
  /** All but the first few. */
  const off = (group: Customization, left = 0) => ({
    ...group,
    OPTIONS: group.OPTIONS.map((option, place) => ({ ...option, ENABLED: Number(place < left) as Flag })),
  });
  const needed = latte.CUSTOMIZATIONS.filter(({ REQUIRED }) => REQUIRED);
  for (const product of [saladBar, catering]) demo.office.products.put({ ...product, KIOSK_ENABLED: 1 });
  // A required group keeps its first option and the others keep none, since `REQUIRED` turns into
  // the number of options left on.
  demo.office.products.put({
    ...latte,
    CUSTOMIZATIONS: latte.CUSTOMIZATIONS.map((group) => off(group, Number(group.REQUIRED))),
  });
  // Its one required group has no option left, so nobody could complete an espresso, and the whole
  // product has to go.
  demo.office.products.put({ ...espresso, CUSTOMIZATIONS: [off(needed[0]!)] });
  const { kiosk } = await openKiosk();
  const known = (product: Product) => kiosk().products.find(({ ID }) => ID === product.ID);
  expect([saladBar, catering, espresso].map(known)).toEqual([undefined, undefined, undefined]);
  const left = known(latte)?.CUSTOMIZATIONS.map(({ ID, OPTIONS }) => [ID, OPTIONS.map((option) => option.ID)]);
  expect(left).toEqual(needed.map(({ ID, OPTIONS }) => [ID, [OPTIONS[0]!.ID]]));
});

test("an order type without tax leaves it only on what is always taxed, however often the order changes", async () => {
  const { actions, kiosk, pay } = await openKiosk();
  // Set while the latte is already in the cart: its tax must come off afterwards, whereas the mug
  // and the espresso are added under the new type. The mug alone keeps its tax.
  const type = { KIOSK_TICKET_TYPE: String(exampleOrderTypes.wholesale.ID) };
  actions.updateKioskDeviceSettings({ ...kiosk().deviceSettings, ...type });
  for (const product of [exampleProducts.mug, espresso]) actions.addKioskItem(exampleLine(product));
  expect(kiosk().cart.map(({ AMOUNT_TAX }) => AMOUNT_TAX > 0)).toEqual([false, true, false]);
  await pay("tipping", 150);
  expect(await actions.createKioskTicket(0)).toBe("confirmed");
  const sum = sumOf(tickets()[0]!.ITEMS, ({ TOTAL }) => TOTAL);
  expect([payments()[0]?.AMOUNT, tickets()[0]?.PAYMENT_INTENT.TOTAL]).toEqual([sum, sum]);
  // The latte and the espresso count with their bare prices, the mug with its tax, and the tip of
  // 150 has none.
  expect(sum).toBe(latte.PRICE + espresso.PRICE + kiosk().cart[1]!.TOTAL + 150);
});
