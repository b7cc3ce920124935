/*
 * Plays random sales, driven by seeded dice, on a demo server with a front tablet, a kitchen
 * tablet and a guest display, and compares what each of them shows with what the office stores. An
 * episode arranges settings, rings up goods, may keep the order open, pays, and may add to it or
 * give money back. The steps share the variables of this module (`at`, `cashier`, `dice`, `story`,
 * `wrong`), so episodes run strictly one after another. `open` has to run before an episode and
 * `close` after the last one. A mismatch goes through `blame` and the sale goes on, so one story
 * can hold several of them.
 */
import { writeFileSync } from "node:fs";
import { isItem } from "@/devices/printing/printerFilters";
import { exampleDevices } from "@/records/examples";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleAutoGratuityRule, exampleRedeemRules } from "@/records/examples/offers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";
import type { CheckoutStepKey } from "@/store/slices/checkout";
import { ignore } from "@/values/ignore";
import { sum, sumOf } from "@/values/sum";
import { examplePromotions } from "../../demo/seed/promotions";
import { type Demo, startDemo } from "../../demo/server";
import { allAnswered } from "../../tests/allAnswered";
import { Cashier, countGoods, type Dice, describe, newDice } from "../../tests/cashier";
import { openDisplay, openTablet, slowness, type Tablet } from "../../tests/tablets";
import { until } from "../../tests/until";

// One register on an ordinary day: a good line, and nobody in its way. Each episode is one customer. What they want, what
// the button says, what checkout asks for, what is paid and what the back office stores have to be the same to the cent,
// however the shop and the register are set. A failed episode tells its story.
//
// `KIND=saved SEED=2 EPISODES=50 npx jest tuesday` plays one way of a sale for longer; SET='{"FIRE_ON_ADD_ITEM":"1"}' holds
// settings that change from customer to customer otherwise.

const KINDS = ["new", "saved", "named", "again"] as const;
/** A new sale, one that is kept open, one that the kitchen gets by its customer's name, or one that is added to once paid. */
let kind: (typeof KINDS)[number];

/**
 * A failed episode is named by its SEED and number. To play it alone, set the same SEED and KIND,
 * FIRST to that number and EPISODES to 1.
 */
const SEED = Number(process.env.SEED ?? "1");
const EPISODES = Number(process.env.EPISODES ?? "5");
const FIRST = Number(process.env.FIRST ?? "1");
const TIMES = 20; // how much faster than the clock

/**
 * The real timers, taken before `open` puts faster ones in their place. The faster ones call
 * these, and `close` puts them back.
 */
const { setTimeout, setInterval } = globalThis;
/**
 * Divides by TIMES itself because it uses the real timer: pause(2000) waits 100 ms.
 */
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / TIMES));

let dice: Dice;
const roll = (sides: number) => dice.roll(sides);
const pick = <Item>(items: readonly Item[]) => dice.pick(items);

let demo: Demo;
let at: Tablet;
let kitchen: Tablet;
let display: Tablet;
let story: string[] = [];
const tell = (what: string) => void story.push(what);
let wrong: string[] = [];
/**
 * Notes a mismatch without throwing. It returns undefined so that it can end a function as `return
 * blame(...)`, or stand in a `catch` and leave the awaited result empty.
 */
const blame = (what: string): undefined => {
  tell(`! ${what}`);
  wrong.push(what);
};

/**
 * The order counts: the server starts on real timers, then time is sped up, then the office gets
 * its records, and only then do the tablets open on them.
 */
async function open() {
  demo = await startDemo();
  // A wait of 5000 ms becomes 250 ms, while one of 10,000 ms or more keeps its length.
  const shorten = (ms = 0) => (ms < 10_000 ? ms / TIMES : ms); // a busy machine is slow, not cut off
  // `unref` keeps a timer that is still waiting from holding the Node process open after the
  // tests.
  Object.assign(globalThis, {
    setTimeout: (work: () => void, ms?: number, ...rest: []) => setTimeout(work, shorten(ms), ...rest).unref(),
    setInterval: (work: () => void, ms?: number) => setInterval(work, shorten(ms)).unref(),
  });
  const { patrons } = demo.office;
  // Rich patrons and one very full gift card, so that rewards and payments do not run dry over
  // many episodes. `attach` and the GIFT_CARD step look for them by their high balances.
  for (const patron of patrons.list().slice(0, 4)) patrons.put({ ...patron, POINTS: 100_000 });
  const { printers, giftCards } = demo.office;
  giftCards.put({ ...giftCards.list()[0]!, PAN_ID: "6000000000", BALANCE: 100_000_000 });
  for (const { ID } of printers.list()) printers.remove(ID);
  printers.put({ ...exampleReceiptPrinter(1, exampleDevices.front, "192.168.50.30"), CASH_DRAWER: 0 });
  at = await openTablet(demo, exampleDevices.front);
  kitchen = await openTablet(demo, exampleDevices.kitchen);
  display = await openDisplay(demo);
  // Without this wait the first customer could meet a register that has no products to ring up
  // yet.
  await until(() => [at, kitchen].every(({ state }) => state.hardware.connected && state.menu.products.length > 0));
  await allAnswered(); // it reads its location twice
}
/**
 * Slowness ends first and the tablets close before their server does. The real timers have to be
 * back before the next `open`, which relies on them while the server starts.
 */
async function close() {
  slowness.delay = () => 0;
  for (const tablet of [at, kitchen, display]) tablet.close();
  Object.assign(globalThis, { setTimeout, setInterval });
  await demo.close();
}
afterEach(close);

/** Another shop and another register for each customer. */
function arrange() {
  // Values held by SET win over the dice, but only for the keys listed below; others are ignored.
  // A held key draws nothing from the dice, so the same SEED can go on to play a different sale.
  const held = JSON.parse(process.env.SET ?? "{}");
  const choose = (choices: Record<string, string[]>) =>
    Object.fromEntries(Object.entries(choices).map(([key, values]) => [key, held[key] ?? pick(values)]));
  // A value that is listed twice is twice as likely: firing on add is off in two of three draws.
  const device = choose({
    FIRE_ON_ADD_ITEM: ["0", "0", "1"],
    FIRE_TICKET_ON_PAYMENT: ["0", "0", "1"],
    SEND_NAMED_TICKETS: [kind === "named" ? "1" : "0"],
    REGISTER_ASK_ORDER_TYPE: ["1", "1", "0"],
    FLUSH_TICKET_ON_CREATE: ["0", "0", "1"],
    IS_FRONT_FACING_HOST_DEVICE: ["1"],
  });
  const shop = choose({
    GIFT_CARD_DISCOUNTS: ["0", "1"],
    ADVANCED_LOYALTY_ENABLED: ["1"],
    REWARDS_ENABLED: ["1"],
    SUPPLY_CHAIN_TRACKING_ENABLED: ["0"],
  });
  // These two are not stored as settings. They decide on the gratuity rule and on the slow line
  // further down.
  const extra = choose({ GRATUITY: ["", "", "1"], SLOW: ["", "1"] });
  tell(JSON.stringify({ ...device, ...shop, ...extra }));
  const { deviceSettings, settings } = demo.office;
  const own = deviceSettings.get(1)!;
  // The drawn values are spread last so that they win over what the device had before.
  deviceSettings.put({ ...own, SETTINGS: { ...own.SETTINGS, PIN_PROTECT_POS: "0", ...device } });
  const [location] = settings.list();
  settings.put({ ...location!, SETTINGS: { ...location!.SETTINGS, ...shop } });
  // The register gets the same settings directly, so the sale can start without waiting for the
  // office's change to arrive.
  at.actions.updateShop({
    deviceSettings: { ...deviceSettings.get(1)!.SETTINGS },
    settings: { ...settings.list()[0]!.SETTINGS },
    autoGratuityRules: extra.GRATUITY ? [{ ...exampleAutoGratuityRule, THRESHOLD: 4, ENABLED: 1 }] : [],
    redeemRules: Object.values(exampleRedeemRules),
  } as never);
  // A delay is 100 to 800 ms of shop time, which is 5 to 40 ms here. It comes from Math.random and
  // not from the dice, so a replayed seed repeats the choices but not the exact timing.
  slowness.delay = () => (extra.SLOW ? (100 + 700 * Math.random()) / TIMES : 0);
  return device;
}

// ------------------------------------------------------------------------------------------------------ what others see

/** Events are on their way for a moment. */
async function agree<Value>(what: string, read: () => Value, should: () => Value) {
  // Both sides are functions because either may still change while waiting; they are read anew at
  // each try. The comparison is by `===`, so they have to give numbers or strings, not objects.
  await until(() => read() === should(), 5000).catch(() => blame(`${what} ${read()}, not ${should()}`));
}

/**
 * The lines that the kitchen is expected to have on its card. Other kinds of line, such as fees,
 * are sold but not made.
 */
const isMade = ({ TYPE }: LineItem) => TYPE === "PRODUCT" || TYPE === "CUSTOM_PRODUCT";

/**
 * Sorts the tickets with the kitchen tablet's own settings and menu, as that is the view under
 * test. An order can be spread over several cards, received or in progress, so their items are
 * counted together.
 */
function readCard({ UNIQUE_ID }: TicketRecord): string {
  const { shop, menu, tickets } = kitchen.state;
  const rules = makeKitchen(shop.deviceSettings, { ...menu, devices: shop.devices });
  const { received, inProgress } = rules.sort(tickets.data, Date.now());
  const cards = [...received, ...inProgress].filter((card) => card.UNIQUE_ID === UNIQUE_ID);
  return countGoods(cards.flatMap(({ FILTERED_ITEMS }) => FILTERED_ITEMS));
}

async function checkReceipt(ticket: TicketRecord, due: number) {
  if (!ticket.ITEMS.some(isItem)) return; // fees alone are printed nowhere
  const paper = await at.printReceipt(ticket);
  // Takes the number that ends the first line with this name, so a rate printed earlier on the
  // line is passed over. Case counts, which keeps "Total" from matching inside "Subtotal".
  // Rounding is needed as 100 * 1.15 is slightly below 115 in floating point. A part that is not
  // printed counts as 0.
  const read = (name: string) =>
    Math.round(100 * Number(new RegExp(`\\b${name}[^\\n]*?([\\d.]+)\\n`).exec(paper)?.[1] ?? 0));
  // The printed parts have to add up as well as the total: 1000 + 80 + 50 + 100 only passes for a
  // due of 1230.
  const parts = ["Subtotal", "Tax", "Fees", "Tip"].map(read);
  if (read("Total") !== due || sum(parts) !== due)
    blame(`RECEIPT says ${parts} = ${read("Total")}, not ${due}:\n${paper}`);
}

// ------------------------------------------------------------------------------------------------------------- the sale

let cashier: Cashier;
/**
 * Runs on across episodes, because `save` finds its new order by name and a repeated name could
 * find an older one.
 */
let count = 0;

/**
 * Names of the cashier's acts. "product" stands three times to be drawn more often.
 */
const RINGING = ["product", "product", "product", "customItem", "giftCard", "discount", "change", "remove"] as const;
const MORE = [...RINGING, "noDiscount", "fee"] as const;

/**
 * The acts themselves are not awaited; the short pause after each one lets their effects overlap
 * with the next act or settle, depending on the roll.
 */
async function ringUp(steps: number) {
  for (let step = 0; step < steps; step++) {
    cashier.acts[pick(MORE)]();
    if (roll(12) === 0) {
      tell(`switches the tax ${at.state.cart.tax ? "off" : "on"}`);
      await at.actions.toggleCartTax().catch((failure) => blame(`TAX not switched: ${failure?.error ?? failure}`));
    }
    await pause(roll(800));
  }
}

/**
 * Saves the changes if the cart already belongs to an order, and otherwise makes a new order from
 * its lines. Both ways end with the order back in the cart, so the caller can go on ringing up. An
 * empty cart makes no order.
 */
async function save() {
  const { actions, state } = at;
  const { ticket } = state.cart;
  if (ticket) {
    const isForKitchen = roll(2) === 0;
    tell(isForKitchen ? "saves and sends" : "saves");
    await actions.saveCartTicket({ isForKitchen }).catch((failure) => blame(`NOT SAVED ${failure?.error ?? failure}`));
    return reopen(ticket);
  }
  if (state.cart.items.length === 0) return;
  const TICKET_TYPE_ID = pick(offeredTypes()).ID;
  const details = { NAME: `Order ${++count}`, NOTES: null, TICKET_TYPE_ID, DATE_SCHEDULED: null };
  tell(`keeps it open as ${details.NAME}, type ${TICKET_TYPE_ID}`);
  const order = { uniqueID: `tick_tuesday${count}` };
  await actions
    .createSavedTicket(order, { ...details, PRE_AUTHORIZATION_ID: null })
    .catch((failure) => blame(`NOT SAVED ${failure?.error ?? failure}`));
  const made = at.state.tickets.data.find(({ NAME }) => NAME === details.NAME);
  if (!made) return blame("NO ORDER was made");
  if (!at.state.cart.ticket) reopen(made.UNIQUE_ID);
}

/**
 * Does nothing if the order is still in the cart. Otherwise the cart has to be empty first, or its
 * lines would get mixed up with those of the order.
 */
function reopen(uniqueID: string) {
  if (at.state.cart.ticket === uniqueID) return;
  if (at.state.cart.items.length > 0) blame(`the cart is not free: ${describe(at.state.cart.items)}`);
  const order = at.actions.fetchTicket(uniqueID);
  if (order) at.actions.chooseSavedTicket(order);
  else blame("the order is gone");
}

const offeredTypes = () =>
  at.state.menu.orderTypes.filter(({ ENABLED, TYPE }) => ENABLED && !["MOBILE", "DELIVERY", "DRIVE"].includes(TYPE));

/** As the dialog at the top does it. */
async function attach() {
  // Only patrons with enough points are drawn, so that a reward can be taken later in checkout.
  const patron = pick(demo.office.patrons.list().filter(({ POINTS }) => POINTS > 1000));
  tell(`attaches ${patron.FULL_NAME}`);
  await at.actions.attachListed(patron).catch((failure) => blame(`NO CUSTOMER ${failure}`));
  at.actions.fireNamedTicket();
}

/**
 * Compares the unpaid lines with the cashier's own reckoning and the guest's display with the
 * button. Paid lines are left out because an order that was reopened still carries them. Gives
 * back the button's total, which `pay` holds checkout to.
 */
async function checkCart() {
  const lines = at.actions.fetchCartItems().filter(({ DATE_PAYED }) => !DATE_PAYED);
  for (const what of cashier.check("CART", lines)) blame(what);
  const button = () => at.actions.fetchCartCharge().total;
  await agree("The guest READS", () => display.actions.fetchCartTotal(), button);
  return button();
}

/**
 * The amount to tender is set last, since the tax of the type and the service fee both change what
 * is due.
 */
async function chooseType() {
  const { actions } = at;
  const type = pick(offeredTypes());
  tell(`type ${type.NAME}${type.TAX_DISABLED ? ", without tax" : ""}`);
  actions.patchTicketType(type.ID);
  actions.updateCheckoutStep("PAYMENT");
  actions.updateTicketTypeTaxEnabled(!type.TAX_DISABLED);
  actions.insertServiceFee();
  actions.updateSourceAmount(actions.fetchAmountDue());
}

async function giveOffer() {
  const { actions, state } = at;
  const before = actions.fetchAmountDue();
  const rule = pick(state.shop.redeemRules);
  const promotion = pick(Object.values(examplePromotions));
  const isReward = state.checkout.patron && roll(2) === 0;
  // A promotion that is already on the ticket is not tried twice; the offer is simply used up.
  if (!isReward && state.ticket.promotions.some(({ ID }) => ID === promotion.ID)) return;
  // A refusal is an ordinary answer here. It goes into the story but is not blamed.
  const answer = await (isReward ? actions.takeReward(rule) : actions.applyPromotion(promotion)).catch(
    (failure: Error) => failure.message,
  );
  tell(`${isReward ? rule.NAME : promotion.NAME}: ${answer}, ${before} > ${actions.fetchAmountDue()}`);
}

// ---------------------------------------------------------------------------------------------------------- the payment

const QUESTIONS = { tell: async () => {}, confirm: async () => true, askName: async () => null };
const step = () => at.state.checkout.step;
let tips = 0;

/** What happens at the steps of checkout, as their screens do it. */
const steps: Partial<Record<CheckoutStepKey, () => unknown>> = {
  // The guest hands over the exact amount or 500 more. The result is not awaited and its failure
  // is ignored, because `take` waits for the step to change and `pay` blames a sale that does not
  // reach RECEIPT.
  CASH: () => {
    at.actions.updateSourceContent(at.actions.fetchSourceAmount()! + 500 * roll(2));
    at.actions.processSource().catch(ignore);
  },
  OTHER: () => {
    at.actions.updateSourceContent(pick(at.state.menu.otherPayments).ID);
    at.actions.updateCheckoutStep("TIP");
  },
  BILLING: () => {
    at.actions.updateSourceContent(pick(demo.office.billings.list()).ID);
    at.actions.processSource().catch(ignore);
  },
  GIFT_CARD: () => {
    const card = demo.office.giftCards.find(({ PAN_ID, BALANCE }) => PAN_ID && BALANCE > 1_000_000)!;
    at.actions.takeGiftCard(card, card.PAN_ID!);
    at.actions.updateCheckoutStep("TIP");
  },
  // The tap has to wait until the reader has been given a payment. The visit ends only after
  // checkout has left the CARD step.
  CARD: async () => {
    const visit = at.actions.takeCard(QUESTIONS);
    await until(() => !!demo.reader().action?.payment);
    demo.reader().tap();
    await until(() => step() !== "CARD", 30_000);
    visit.end();
  },
  // The tip is a multiple of 50 but never above the amount: for 120, a drawn 150 becomes 120.
  // `tips` adds up over the parts of a split, as the stored total includes all of them.
  TIP: async () => {
    if (!(await at.actions.settleTip(QUESTIONS))) return;
    const tip = Math.min(50 * roll(5), at.actions.fetchSourceAmount()!);
    tell(`tips ${tip}`);
    tips += tip;
    await at.actions.applyTip(tip);
  },
};

async function take(amount: number, isSplit: boolean) {
  const { actions } = at;
  const ways = [
    ["CASH", "CASH"],
    ["CUSTOM_TYPE", "OTHER"],
    [null, "GIFT_CARD"],
  ] as const;
  const more = [
    ["CARD_PRESENT", "CARD"],
    ["BILLING", "BILLING"],
  ] as const;
  // Below 50 cents only cash, other and gift card are drawn. A part of a split adds the card, and
  // a payment in one go adds billing too: 40 has three ways, a part of 500 has four, a whole 500
  // has five.
  const [type, first] = pick([...ways, ...more.slice(0, amount < 50 ? 0 : isSplit ? 1 : 2)]);
  actions.updateSourceType(type);
  actions.updateCheckoutStep(first);
  // Runs until checkout is at a step without an entry in `steps`, such as PROCESSING. An entry has
  // to move checkout on before it resolves, or it is played again.
  while (steps[step()]) await steps[step()]!();
  await until(() => step() !== "PROCESSING" || !at.state.ticket.uniqueID, 30_000);
  tell(`takes ${amount}, ${first}: ${step()}`);
}

/** One pays all, or several their parts. */
async function takeAll() {
  const { actions } = at;
  // `isSplit` stays true after the first round, so the last guest of a split cannot pay on account
  // either.
  for (let isSplit = false; ; isSplit = true) {
    const due = actions.fetchAmountDue();
    // With 1000 due and a roll of 299, 300 is paid now and 700 is left for the next round, which
    // may split again.
    const part = due > 10 && roll(3) === 0 ? 1 + roll(due - 2) : due;
    if (part < due) actions.splitByAmount(part);
    await take(part, isSplit || part < due);
    if (part === due || step() !== "SPLIT") return;
    if (actions.fetchAmountDue() !== due - part) blame(`LEFT TO PAY ${actions.fetchAmountDue()}, not ${due - part}`);
    actions.giveUpSplit();
  }
}

/** From "Charge" to the receipt. Gives back the ticket as it is stored. */
async function pay(): Promise<TicketRecord | undefined> {
  const { actions } = at;
  const button = await checkCart();
  const goods = countGoods(actions.fetchCartItems());
  // Lines that were paid in an earlier round are in the stored total but not in the new amount
  // due, so they are added back below.
  const paidBefore = sumOf(actions.fetchCartItems(), ({ DATE_PAYED, TOTAL }) => (DATE_PAYED ? TOTAL : 0));
  tell(`charges ${button}`);
  if (!(await actions.chargeCart().catch((failure) => blame(`NO CHECKOUT ${failure}`)))) return blame("NOT CHARGED");
  // Read before the type is chosen. If the type switches the tax, checkout may rightly ask for
  // something else than the button, and the comparison is skipped.
  const { taxTicketTypeEnabled } = at.state.ticket;
  if (step() === "TYPE") await chooseType();
  const isSameTax = taxTicketTypeEnabled === at.state.ticket.taxTicketTypeEnabled;
  // Service fee and automatic gratuity are added in checkout and are not on the button. With 1250
  // due, 50 fee and 200 gratuity, the button has to say 1000.
  const extras = actions.fetchServiceFeeAmount() + actions.fetchExistingAutoGratuityAmount();
  const asked = actions.fetchAmountDue() - extras;
  if (isSameTax && asked !== button) blame(`CHECKOUT asks for ${asked}, not ${button}`);
  actions.sendDisplay("cart"); // as the step does
  for (let offers = roll(3); offers > 0; offers--) await giveOffer();

  // Taken after the offers and before any tip; the guest's display, the tender and the stored
  // total are all held to this figure.
  const due = actions.fetchAmountDue();
  await agree(
    "The guest is to PAY",
    () => display.actions.fetchSourceAmount(),
    () => due,
  );
  if (due !== actions.fetchSourceAmount()) blame(`TENDER is ${actions.fetchSourceAmount()}, not ${due}`);
  if (at.state.shop.deviceSettings.FIRE_TICKET_ON_PAYMENT === "1" && !at.state.cart.ticket) {
    // Not awaited on purpose of the sale: payment may start while the ticket is still on its way,
    // or, after the pause, once it has had time to arrive.
    actions.fireTicket().catch(ignore);
    if (roll(3) === 0) await pause(2000);
  }
  tips = 0;
  await takeAll();
  const { ticket, errorCode, error } = at.state.checkout;
  if (step() !== "RECEIPT" || !ticket) return blame(`NOT PAID ${step()} ${errorCode} ${JSON.stringify(error)}`);
  const stored = demo.office.tickets.get(ticket.ID)!;
  const { TOTAL, AMOUNT_PAYED } = stored.PAYMENT_INTENT;
  // With 500 paid earlier, 1200 due now and 100 in tips, the office has to store 1800 both as
  // total and as paid.
  const total = paidBefore + due + tips;
  if (TOTAL !== total || AMOUNT_PAYED !== total) blame(`STORED ${TOTAL}, paid ${AMOUNT_PAYED}, not ${total}`);
  if (countGoods(stored.ITEMS) !== goods) blame(`SOLD ${countGoods(stored.ITEMS)}, not ${goods}`);
  if (stored.ITEMS.some(({ DATE_PAYED }) => !DATE_PAYED)) blame("UNPAID lines");
  await checkReceipt(ticket, total);
  const made = countGoods(stored.ITEMS.filter(isMade));
  await agree(
    "KITCHEN makes",
    () => readCard(stored),
    () => made,
  );
  // Any order that is new since the episode began, other than the one just paid, is a leftover or
  // a duplicate.
  const others = demo.office.tickets.list().filter(({ ID }) => !known.has(ID) && ID !== ticket.ID);
  if (others.length > 0) blame(`ANOTHER ORDER stays: ${others.map(({ NAME, ITEMS }) => `${NAME} ${describe(ITEMS)}`)}`);
  actions.leaveCheckout();
  return stored;
}

const isOnAccount = ({ PAYMENT_INTENT }: TicketRecord) =>
  PAYMENT_INTENT.PAYMENTS.some(({ TYPE }) => TYPE === "BILLING");

/** One thing was wrong, or all of it. */
async function giveBack(ticket: TicketRecord) {
  const { actions } = at;
  // An order on account is given back as a whole, never by the line.
  const isAll = isOnAccount(ticket) || roll(2) === 0;
  const paid = ticket.ITEMS.filter(({ TOTAL }) => TOTAL > 0);
  const lines = isAll ? paid : [pick(paid)];
  tell(isAll ? "voids it" : `refunds ${describe(lines)}`);
  // The refund needs the ticket as the void returned it, not the one from before.
  const now = isAll ? await actions.voidTicket(ticket) : ticket;
  await actions.refundTicket(now, { ITEMS: lines.map(({ ID }) => ID) });
  // Voiding gives back all that was paid, tips included; a single line gives back just its own
  // total.
  const should = isAll ? ticket.PAYMENT_INTENT.AMOUNT_PAYED : lines[0]!.TOTAL;
  const { AMOUNT_REFUNDED } = demo.office.tickets.get(ticket.ID)!.PAYMENT_INTENT;
  if (AMOUNT_REFUNDED !== should) blame(`GIVEN BACK ${AMOUNT_REFUNDED}, not ${should}`);
  if (isAll)
    await agree(
      "KITCHEN still makes",
      () => readCard(ticket),
      () => "",
    );
}

/** More is sold on it, from "Transactions". */
async function reopenPaid(ticket: TicketRecord) {
  const { actions } = at;
  tell("comes back for more");
  actions.resumeTicket(await actions.reopenTicket(ticket));
  actions.removeDiscounts().catch(ignore);
  // A new cashier starts with an empty reckoning, which fits `checkCart` leaving out the lines
  // that are already paid.
  cashier = new Cashier(at, dice, tell);
  cashier.acts.product();
  await ringUp(roll(4));
}

let known = new Set<number>();

async function episode(number: number) {
  // Each episode has its own seed, so it can be replayed without those before it: SEED 2 and
  // number 3 give 20003.
  dice = newDice(SEED * 10_000 + number);
  story = [];
  wrong = [];
  at.alerts.length = 0;
  known = new Set(demo.office.tickets.list().map(({ ID }) => ID));
  cashier = new Cashier(at, dice, tell);
  arrange();
  if (kind === "named" && roll(2)) await attach();
  await ringUp(2 + roll(4));
  if (kind === "named") await attach();
  if (kind === "saved") await save();
  if (kind === "named" && roll(2)) await pause(2000);
  await checkCart();
  await ringUp(roll(4));
  if (["saved", "named"].includes(kind) && roll(3) === 0) {
    await save();
    await ringUp(roll(3));
  }
  const isToPay = () => at.actions.fetchCartItems().some(({ DATE_PAYED }) => !DATE_PAYED);
  // Ringing up can end with nothing to pay, for instance when lines were removed. The cart is then
  // cleared instead of charged.
  let paid = isToPay() ? await pay() : await at.actions.clearCart();
  if (paid && kind === "again" && !isOnAccount(paid)) {
    await reopenPaid(paid);
    paid = isToPay() ? await pay() : await at.actions.closeCartTicket();
  }
  if (paid && paid.PAYMENT_INTENT.TOTAL > 0 && roll(3) === 0) await giveBack(paid);
  if (at.alerts.length > 0) blame(`READ ${at.alerts}`);
  const { cart } = at.state;
  // The next customer uses the same register, so it has to end with no order, no lines, no
  // discounts and the tax switched on.
  if (cart.ticket || !cart.tax || cart.items.length + cart.discounts.length > 0) blame("The cart is not free");
}

test.each(KINDS.filter((name) => (process.env.KIND ?? name) === name))(
  "an ordinary customer: %s",
  async (name) => {
    kind = name;
    await open();
    const failed: string[] = [];
    for (let number = FIRST; number < FIRST + EPISODES; number++) {
      // Anything thrown, such as a wait that ran out, counts against this customer and does not
      // stop the run.
      await episode(number).catch((failure) => blame(`STUCK ${failure?.stack ?? JSON.stringify(failure)}`));
      if (wrong.length === 0) continue;
      failed.push([`=== ${name} SEED=${SEED} FIRST=${number}`, ...story].join("\n"));
      await close(); // the next customer finds no mess
      await open();
    }
    const result = `\n### ${name} SEED=${SEED}: ${failed.length} of ${EPISODES} episodes failed\n`;
    if (process.env.OUT) writeFileSync(process.env.OUT, failed.join("\n\n") + result);
    // The shortest story is shown, as it is the quickest to follow. Sorting changes the array in
    // place, so it comes after the file is written and the file keeps the order of play.
    if (failed.length > 0) throw new Error(failed.sort((a, b) => a.length - b.length)[0]! + result);
  },
  3_000_000,
);
