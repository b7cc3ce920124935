import { fetchGiftCardLineItem } from "@/pricing/lines";
import { getOpenLines } from "@/pricing/split";
import { getTicketTotalWithoutTax } from "@/pricing/totals";
import { events } from "@/realtime/events";
import { examplePatrons, exampleRawCard } from "@/records/examples/customers";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleAutoGratuityRule, exampleFundraiser, exampleRedeemRules } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { LocationSettings } from "@/records/settings";
import { asyncTimeout } from "@/values/wait";
import { examplePromotions } from "../../demo/seed/promotions";
import { type Demo, startDemo } from "../../demo/server";
import { allAnswered } from "../../tests/allAnswered";
import { hurry } from "../../tests/hurry";
import { openRegister } from "../../tests/openRegister";
import { until } from "../../tests/until";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

const { latte, cookie, turkeyClub } = exampleProducts;
const { table } = exampleOrderTypes;
const { harborWeek, secondSandwich } = examplePromotions;
const regular = { ...examplePatrons(7)[6]!, POINTS: 222 };

interface Options {
  settings?: LocationSettings;
  /** The back office holds the ticket. */
  isSaved?: boolean;
  isTaxed?: boolean;
  hasGratuity?: boolean;
}

/** Three lines at a table, which has a service fee, on the step that asks how they are paid. */
async function openSale({ settings, isSaved, isTaxed = true, hasGratuity }: Options = {}) {
  const register = openRegister(demo, { settings });
  const { actions, getState } = register;
  const autoGratuityRules = hasGratuity ? [{ ...exampleAutoGratuityRule, ENABLED: 1 as const, THRESHOLD: 1 }] : [];
  actions.updateShop({ autoGratuityRules, redeemRules: Object.values(exampleRedeemRules) });
  for (const product of [latte, cookie, turkeyClub]) actions.addCartLine(exampleLine(product));
  actions.updateCartTax(isTaxed);
  if (isSaved) {
    const { data } = await demo.ask("POST", "tickets", {
      NAME: "Saved",
      TICKET_TYPE_ID: table.ID,
      ITEMS: getState().cart.items,
    });
    actions.putTicket(data);
    actions.openTicket(data);
  }
  await actions.chargeCart();
  if (!isSaved) {
    actions.updateTicketType(table.ID);
    actions.updateCheckoutStep("PAYMENT");
    actions.insertServiceFee();
  }
  demo.office.patrons.put(regular);
  actions.updateCheckoutPatron(regular);
  actions.updateTicketAccountID(regular.ACCOUNT_ID);
  return {
    ...register,
    source: () => getState().checkout.source,
    held: () => demo.office.tickets.list().at(-1)!,
    payCash() {
      actions.updateSourceType("CASH");
      actions.updateSourceContent(getState().checkout.source.AMOUNT);
      return actions.processSource();
    },
    async typeCoupon(code: string) {
      return actions.applyCoupon(await actions.validateCoupon(code), getState().ticket.uniqueID);
    },
  };
}

describe("a split", () => {
  test.each([true, false])(
    "by item pays coupon, fee, gratuity and donation to the cent; taxed: %s",
    async (isTaxed) => {
      const { actions, getState, payCash, typeCoupon, held } = await openSale({ isTaxed, hasGratuity: true });
      await typeCoupon("WELCOME10");
      actions.donate(exampleFundraiser(), 77);
      const gratuity = actions.fetchExistingAutoGratuityAmount();
      for (let left = 3; left > 0; left--) {
        const lines = getOpenLines(actions.fetchBill());
        expect(lines).toHaveLength(left);
        actions.splitByLines(lines.slice(0, 1));
        await payCash();
      }
      expect(getState().checkout.step).toBe("RECEIPT");
      const { PAYMENTS } = held().PAYMENT_INTENT;
      expect(PAYMENTS.reduce((sum, { AMOUNT_TIP }) => sum + AMOUNT_TIP, 0)).toBe(gratuity);
    },
  );

  test("by item leaves out a free cookie, though the ticket takes it off the dearest line", async () => {
    const { actions, getState, payCash } = await openSale({ settings: { ADVANCED_LOYALTY_ENABLED: "1" } });
    const totals = () => Object.fromEntries(actions.fetchBill().lines.map(({ NAME, TOTAL }) => [NAME, TOTAL]));
    const { [cookie.NAME]: _, ...others } = totals();
    await actions.takeReward(exampleRedeemRules.freeCookie);
    expect(totals()).toEqual(others);
    for (const line of actions.fetchBill().lines) {
      actions.splitByLines([line]);
      await payCash();
    }
    expect(getState().checkout.step).toBe("RECEIPT");
  });

  test("that is given up leaves nothing on the tender, and a gratuity that is refused takes only its share", async () => {
    const { actions, source } = await openSale({ hasGratuity: true });
    const whole = source();
    const [line] = actions.fetchBill().lines;
    actions.splitByLines([line!]);
    actions.giveUpSplit();
    expect(source()).toEqual(whole);
    await actions.processTip(200);
    actions.undoTender();
    expect(source()).toEqual(whole);

    actions.splitByLines([line!]);
    const { AMOUNT, AMOUNT_TIP } = source();
    actions.removeAutoGratuity();
    expect(source().AMOUNT).toBe(AMOUNT! - AMOUNT_TIP!);
  });

  test("takes from a gift card no more than it has left, and Back undoes the cap", async () => {
    const { actions, getState, source } = await openSale();
    const card = demo.office.giftCards.get(2)!; // with $5.00
    actions.splitByAmount(300);
    actions.takeGiftCard(card, card.PAN_ID!);
    await actions.processSource();
    const due = actions.fetchAmountDue();
    actions.takeGiftCard(card, card.PAN_ID!);
    expect([source().AMOUNT, actions.fetchTipRoom()]).toEqual([200, 0]);
    actions.undoTender();
    expect([source().AMOUNT, getState().checkout.giftcard?.BALANCE]).toEqual([due, 500]);
  });

  test("by item asks the same payer for what a gift card lacks, and the payments carry the gratuity once", async () => {
    const { actions, getState, source, payCash, held } = await openSale({ hasGratuity: true });
    const gratuity = actions.fetchExistingAutoGratuityAmount();
    const card = demo.office.giftCards.get(2)!; // with $5.00
    actions.splitByLines(actions.fetchBill().lines.slice(2));
    const asked = source().AMOUNT!;
    actions.takeGiftCard(card, card.PAN_ID!);
    await actions.processSource();
    expect([getState().checkout.step, source().AMOUNT]).toEqual(["PAYMENT", asked - 500]);
    await payCash();
    expect(getState().checkout.step).toBe("SPLIT");
    actions.splitByLines(getOpenLines(actions.fetchBill()));
    await payCash();
    const { PAYMENTS } = held().PAYMENT_INTENT;
    expect(PAYMENTS.reduce((sum, { AMOUNT_TIP }) => sum + AMOUNT_TIP, 0)).toBe(gratuity);
  });

  test("whose gratuity is refused later has no tip in its first payment either", async () => {
    const { actions, getState, payCash } = await openSale({ hasGratuity: true });
    actions.splitByAmount(300);
    await payCash();
    actions.removeAutoGratuity();
    expect(getState().ticket.sources).toMatchObject([{ AMOUNT: 300, AMOUNT_TIP: 0 }]);
  });

  test("carries no more gratuity than a later coupon leaves of it", async () => {
    const { actions, payCash, typeCoupon, held } = await openSale({ hasGratuity: true });
    actions.splitByAmount(Math.round(actions.fetchTotal() / 2));
    await payCash();
    await typeCoupon("WELCOME10");
    const gratuity = actions.fetchExistingAutoGratuityAmount();
    actions.splitByAmount(actions.fetchAmountDue());
    await payCash();
    const { PAYMENTS } = held().PAYMENT_INTENT;
    expect(PAYMENTS.reduce((sum, { AMOUNT_TIP }) => sum + AMOUNT_TIP, 0)).toBe(gratuity);
  });

  test("takes no coupon that brings the total below what is paid", async () => {
    const { actions, getState, payCash, typeCoupon } = await openSale();
    actions.splitByAmount(actions.fetchTotal() - 100);
    await payCash();
    const { ticket } = getState();
    await expect(typeCoupon("LASTONE")).rejects.toThrow();
    expect(getState().ticket).toBe(ticket);
  });
});

describe("a promotion", () => {
  test("outlasts a reward and its removal, and stays behind in no cart", async () => {
    const { actions, getState } = await openSale();
    const full = actions.fetchCartTotal();
    await actions.applyPromotion(harborWeek);
    await actions.applyPromotion({ ...secondSandwich, PRODUCTS: [turkeyClub.ID] });
    const total = actions.fetchTotal();
    expect(await actions.takeReward(exampleRedeemRules.fiveOff)).toBe(true);
    await actions.removeCartLoyaltyDiscounts();
    expect([actions.fetchTotal(), getState().ticket.promotions.length]).toEqual([total, 2]);
    actions.leaveCheckout(true);
    expect(actions.fetchCartTotal()).toBe(full);
  });

  test("behind a coupon lowers the gratuity as it does the service fee, and gives both back", async () => {
    const { actions, getState, typeCoupon } = await openSale({ hasGratuity: true });
    const sums = () => [
      actions.fetchExistingAutoGratuityAmount(),
      actions.fetchServiceFeeAmount(),
      actions.fetchSourceAmount(),
    ];
    const before = sums();
    await typeCoupon("WELCOME10");
    const goods = getTicketTotalWithoutTax(getState().ticket.items);
    expect(sums()[0]).toBe(Math.round(goods * 0.18));
    await actions.takePromotionOff(getState().ticket.promotions[0]!);
    expect(sums()).toEqual(before);
  });

  test.each([
    ["the second call is refused", { kind: "refuse", path: "tickets/*/promotions" }],
    ["its answer is lost", { kind: "lose", path: "tickets/*/promotions", count: 1 }],
    ["the first answer is lost", { kind: "lose", path: "tickets/*/items/discounts", count: 1 }],
  ] as const)("is put back at the back office when %s", async (_, fault) => {
    const { getState, typeCoupon, held, payCash } = await openSale({ isSaved: true });
    const { TOTAL } = held().PAYMENT_INTENT;
    demo.faults.add(fault);
    await expect(typeCoupon("WELCOME10")).rejects.toBeDefined();
    expect([held().PAYMENT_INTENT.TOTAL, held().PROMOTION_USAGES]).toEqual([TOTAL, []]);
    await payCash();
    expect(getState().checkout.step).toBe("RECEIPT");
  });

  test("on a saved ticket can be taken off at another register, which knows only its ids", async () => {
    const first = await openSale({ isSaved: true });
    const full = first.actions.fetchTotal();
    await first.typeCoupon("HALFCUP");
    const { actions, getState } = openRegister(demo);
    actions.putTicket(first.held());
    actions.openTicket(first.held());
    await actions.chargeCart();
    expect(actions.fetchTotalCouponDiscount()).toBe(238);
    await actions.takePromotionOff(getState().ticket.promotions[0]!);
    expect([actions.fetchSourceAmount(), first.held().PROMOTION_USAGES]).toEqual([full, []]);
  });

  test("whose answer comes while a card is asked for changes nothing", async () => {
    const { actions, source, held } = await openSale({ isSaved: true });
    const before = { source: source(), TOTAL: held().PAYMENT_INTENT.TOTAL };
    const release = demo.faults.add({ kind: "hold", path: "tickets/*/promotions", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => held().PROMOTION_USAGES?.length);
    actions.updateCheckoutStep("CARD");
    release();
    expect(await applied).toBe(false);
    expect({ source: source(), TOTAL: held().PAYMENT_INTENT.TOTAL }).toEqual(before);
    expect(held().PROMOTION_USAGES).toEqual([]);
  });

  test("whose answer comes when the next sale is being paid is taken off the ticket that was left", async () => {
    const { actions, getState, held } = await openSale({ isSaved: true });
    const release = demo.faults.add({ kind: "hold", path: "tickets/*/items/discounts", method: "PUT", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => held().DISCOUNTS.length);
    const waiting = actions.applyPromotion(harborWeek); // for the first one
    actions.leaveCheckout();
    actions.freeCart();
    actions.addCartLine(exampleLine(cookie));
    await actions.chargeCart();
    release();
    expect([await applied, await waiting, held().DISCOUNTS]).toEqual([false, false, []]);
    expect(getState().ticket.promotions).toEqual([]);
  });

  test("whose answer is lost once its sale was left is no failure of the next one, and is taken off later", async () => {
    const { actions, held } = await openSale({ isSaved: true });
    await allAnswered();
    const release = demo.faults.add({ kind: "hold", path: "tickets/*", method: "GET", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => demo.faults.list().length === 0);
    actions.leaveCheckout();
    demo.faults.add({ kind: "lose", path: "tickets/*", method: "PUT", count: 1 });
    const mend = demo.faults.add({ kind: "unreachable", path: "tickets/*" });
    release();
    expect([await applied, held().DISCOUNTS.length]).toEqual([false, 1]);
    mend();
    await until(() => held().DISCOUNTS.length === 0);
  });

  test("whose answer comes after the cash was taken is put back before the payment, which fits the ticket then", async () => {
    const { actions, getState, held, payCash } = await openSale({ isSaved: true });
    const total = actions.fetchTotal();
    const release = demo.faults.add({ kind: "hold", path: "tickets/*/items/discounts", method: "PUT", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => held().DISCOUNTS.length);
    const paid = payCash();
    release();
    await paid;
    expect([await applied, getState().checkout.step, held().PAYMENT_INTENT.AMOUNT_PAYED]).toEqual([
      false,
      "RECEIPT",
      total,
    ]);
  });

  test("whose answer comes after that of a coupon given meanwhile lowers the sale together with it", async () => {
    const { actions, getState, held, typeCoupon, payCash } = await openSale({ isSaved: true });
    const release = demo.faults.add({ kind: "hold", path: "tickets/*/items/discounts", method: "PUT", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => held().DISCOUNTS.length);
    const typed = typeCoupon("WELCOME10");
    release();
    expect([await applied, await typed, getState().ticket.promotions.length, held().PROMOTION_USAGES?.length]).toEqual([
      true,
      true,
      2,
      2,
    ]);
    await payCash();
    expect(getState().checkout.step).toBe("RECEIPT");
  });

  test("whose news come ten seconds before its answer is no other register's change", async () => {
    const { actions, dispatch, getState, held } = await openSale({ isSaved: true });
    const release = demo.faults.add({ kind: "hold", path: "tickets/*/items/discounts", method: "PUT", count: 1 });
    const applied = actions.applyPromotion(harborWeek);
    await until(() => held().DISCOUNTS.length);
    const { setTimeout } = globalThis;
    const shorten = hurry(1000);
    globalThis.setTimeout = ((work: () => void, ms?: number) => setTimeout(work, shorten(ms))) as typeof setTimeout;
    dispatch(events.TICKET_UPDATE(held()));
    await asyncTimeout(100); // the register has had 10 seconds, and more
    release();
    expect(await applied).toBe(true);
    await allAnswered();
    globalThis.setTimeout = setTimeout;
    expect([getState().checkout.step, getState().ticket.promotions.length]).toEqual(["PAYMENT", 1]);
  });

  test("behind a coupon is spent by the sale that is paid, also where the kitchen got that before", async () => {
    const { actions, payCash, typeCoupon } = await openSale();
    const release = demo.faults.add({ kind: "hold", path: "tickets", method: "POST", count: 1 });
    actions.fireTicket();
    await typeCoupon("LASTONE"); // before the ticket has its id
    await expect(typeCoupon("LASTONE")).rejects.toMatchObject({ error: "COUPON_ALREADY_ADDED" });
    release();
    await payCash();
    const next = await openSale();
    await expect(next.typeCoupon("LASTONE")).rejects.toMatchObject({ error: "COUPON_MAX_REDEMPTIONS_EXCEEDED" });
  });
});

test.each([
  ["0", 48],
  ["1", 548],
])("a reward on the whole sale reaches gift cards only where discounts do (%s)", async (GIFT_CARD_DISCOUNTS, cut) => {
  const { actions } = openRegister(demo, { settings: { GIFT_CARD_DISCOUNTS } });
  actions.addCartLine(exampleLine(latte));
  actions.addCartLine(fetchGiftCardLineItem({ price: 5000 }));
  actions.updateCartTax(false);
  await actions.chargeCart();
  actions.updateTicketType(table.ID);
  actions.updateCheckoutStep("PAYMENT");
  actions.insertServiceFee();
  actions.updateCheckoutPatron(regular);
  const total = actions.fetchTotal();
  await actions.takeReward(exampleRedeemRules.tenPercent);
  expect(total - actions.fetchTotal()).toBe(cut);
  await expect(actions.takeReward(exampleRedeemRules.freeCookie)).rejects.toThrow("nothing"); // whoever offers it
  expect(total - actions.fetchTotal()).toBe(cut);
});

test("a free item is the dearest line as it is charged; it bears no fee, and costs its points once paid", async () => {
  const { actions, getState, payCash } = await openSale({
    isTaxed: false,
    settings: { ADVANCED_LOYALTY_ENABLED: "0" },
  });
  const total = actions.fetchTotal();
  const { AMOUNT } = getState().ticket.items.find(({ NAME }) => NAME === turkeyClub.NAME)!;
  expect([actions.takeFreeItem(), actions.takeFreeItem()]).toEqual([true, false]);
  expect(actions.fetchPaymentTotal()).toBe(AMOUNT);
  const withoutFee = actions.fetchTotal();
  expect(withoutFee).toBeLessThan(total);
  actions.renewServiceFees(); // after another change of the sale
  expect(actions.fetchTotal()).toBe(withoutFee);
  expect(actions.fetchBill().lines.map(({ NAME }) => NAME)).not.toContain(turkeyClub.NAME); // nobody ticks it to pay for
  actions.popTicketSource();
  expect(actions.fetchSourceAmount()).toBe(total);

  actions.takeFreeItem();
  await payCash();
  const { POINTS, POINTS_EARNED = 0 } = getState().checkout.ticket!;
  expect(POINTS).toBe(regular.POINTS - 100 + POINTS_EARNED);
  const paidFor = getState().ticket.items.filter(({ NAME }) => NAME !== turkeyClub.NAME);
  expect(POINTS_EARNED).toBe(Math.floor(paidFor.reduce((sum, line) => sum + line.AMOUNT, 0) / 100));
});

test("of two equal products the dearer one is free, whichever was rung up first, and what a cap leaves of it is still due", async () => {
  const { actions } = openRegister(demo, {
    settings: { ADVANCED_LOYALTY_ENABLED: "0", MOBILE_REWARD_MAX_REDEEM: "500" },
  });
  for (const QUANTITY of [1, 3, 2]) actions.addCartLine(exampleLine(latte, { QUANTITY }));
  actions.updateCartTax(false);
  await actions.chargeCart();
  actions.updateTicketType(exampleOrderTypes.toGo.ID);
  actions.updateCheckoutStep("PAYMENT");
  actions.updateCheckoutPatron(regular);
  const totals = () => actions.fetchBill().lines.map(({ TOTAL }) => TOTAL);
  const [one = 0, three = 0, two = 0] = totals();
  actions.takeFreeItem();
  expect(totals()).toEqual([one, three - 500, two]);
});

test("the answer to a keyed card that was left by Back is cancelled, and lands on no other tender", async () => {
  const { actions, source } = await openSale({ settings: { TIP_MODE: "BEFORE" } });
  const release = demo.faults.add({ kind: "hold", path: "terminal/checkout/manual/confirm" });
  let isLeft = false;
  const card = exampleRawCard();
  const charged = actions.chargeKeyedCard(card, "", () => isLeft);
  const status = () => demo.office.intents.list().at(-1)?.status;
  await until(() => status() === "requires_capture");
  expect(actions.canChangeAmount()).toBe(false);
  isLeft = true;
  actions.undoTender();
  release();
  await charged;
  await until(() => status() === "canceled");
  expect(source().INTENT).toBeNull();
});
