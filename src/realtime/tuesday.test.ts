import { writeFileSync } from "node:fs";
import { isItem } from "@/devices/printing/printerFilters";
import { exampleDevices } from "@/records/examples";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { exampleAutoGratuityRule, exampleRedeemRules } from "@/records/examples/offers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";
import { ignore } from "@/values/ignore";
import { sum } from "@/values/sum";
import { examplePromotions } from "../../demo/seed/promotions";
import { type Demo, startDemo } from "../../demo/server";
import { Cashier, countGoods, type Dice, describe, newDice } from "../../tests/cashier";
import { openDisplay, openTablet, slowness, type Tablet } from "../../tests/tablets";
import { until } from "../../tests/until";

// One register on an ordinary day: a good line, and nobody in its way. Each episode is one customer. What they want, what
// the button says, what checkout asks for, what is paid and what the back office stores have to be the same to the cent,
// however the shop and the register are set. A failed episode tells its story.
//
// `KIND=saved SEED=2 EPISODES=50 npx jest tuesday` plays one way of a sale for longer; SET='{"FIRE_ON_ADD_ITEM":"1"}' holds
// settings that change from customer to customer otherwise.

/** The way of a sale. */
const kinds = {
  new: {},
  /** Kept open. */
  saved: { isSaved: true },
  /** The kitchen gets it with its customer's name. */
  named: { isNamed: true },
};
let kind: { isSaved?: boolean; isNamed?: boolean };

const SEED = Number(process.env.SEED ?? "1");
const EPISODES = Number(process.env.EPISODES ?? "5");
const FIRST = Number(process.env.FIRST ?? "1");
const TIMES = 20; // how much faster than the clock

const { setTimeout, setInterval } = globalThis;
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
const blame = (what: string) => {
  tell(`! ${what}`);
  wrong.push(what);
};

async function open() {
  demo = await startDemo();
  const shorten = (ms = 0) => (ms < 10_000 ? ms / TIMES : ms); // a busy machine is slow, not cut off
  Object.assign(globalThis, {
    setTimeout: (work: () => void, ms?: number, ...rest: []) => setTimeout(work, shorten(ms), ...rest).unref(),
    setInterval: (work: () => void, ms?: number) => setInterval(work, shorten(ms)).unref(),
  });
  const { patrons } = demo.office;
  for (const patron of patrons.list().slice(0, 4)) patrons.put({ ...patron, POINTS: 100_000 });
  const { printers } = demo.office;
  for (const { ID } of printers.list()) printers.remove(ID);
  printers.put({ ...exampleReceiptPrinter(1, exampleDevices.front, "192.168.50.30"), CASH_DRAWER: 0 });
  at = await openTablet(demo, exampleDevices.front);
  kitchen = await openTablet(demo, exampleDevices.kitchen);
  display = await openDisplay(demo);
  await until(() => [at, kitchen].every(({ state }) => state.hardware.connected && state.menu.products.length > 0));
}
async function close() {
  slowness.delay = () => 0;
  for (const tablet of [at, kitchen, display]) tablet.close();
  Object.assign(globalThis, { setTimeout, setInterval });
  await demo.close();
}
afterEach(close);

/** Another shop and another register for each customer. */
function arrange() {
  const held = JSON.parse(process.env.SET ?? "{}");
  const choose = (choices: Record<string, string[]>) =>
    Object.fromEntries(Object.entries(choices).map(([key, values]) => [key, held[key] ?? pick(values)]));
  const device = choose({
    FIRE_ON_ADD_ITEM: ["0", "0", "1"],
    FIRE_TICKET_ON_PAYMENT: ["0", "0", "1"],
    SEND_NAMED_TICKETS: [kind.isNamed ? "1" : "0"],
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
  const extra = choose({ RULES: ["", "", "1"], GRATUITY: ["", "", "1"], SLOW: ["", "1"] });
  tell(JSON.stringify({ ...device, ...shop, ...extra }));
  const { deviceSettings, settings } = demo.office;
  const own = deviceSettings.get(1)!;
  deviceSettings.put({ ...own, SETTINGS: { ...own.SETTINGS, PIN_PROTECT_POS: "0", ...device } });
  const [location] = settings.list();
  settings.put({ ...location!, SETTINGS: { ...location!.SETTINGS, ...shop } });
  at.actions.updateMenu({ ruleDiscounts: extra.RULES ? exampleMenu.ruleDiscounts : [] } as never);
  at.actions.updateShop({
    deviceSettings: { ...deviceSettings.get(1)!.SETTINGS },
    settings: { ...settings.list()[0]!.SETTINGS },
    autoGratuityRules: extra.GRATUITY ? [{ ...exampleAutoGratuityRule, THRESHOLD: 4, ENABLED: 1 }] : [],
    redeemRules: Object.values(exampleRedeemRules),
  } as never);
  slowness.delay = () => (extra.SLOW ? (100 + 700 * Math.random()) / TIMES : 0);
  return device;
}

// ------------------------------------------------------------------------------------------------------ what others see

/** Events are on their way for a moment. */
async function agree<Value>(what: string, read: () => Value, should: () => Value) {
  await until(() => read() === should(), 5000).catch(() => blame(`${what} ${read()}, not ${should()}`));
}

const isMade = ({ TYPE }: LineItem) => TYPE === "PRODUCT" || TYPE === "CUSTOM_PRODUCT";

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
  const read = (name: string) =>
    Math.round(100 * Number(new RegExp(`\\b${name}[^\\n]*?([\\d.]+)\\n`).exec(paper)?.[1] ?? 0));
  const parts = ["Subtotal", "Tax", "Fees", "Tip"].map(read);
  if (read("Total") !== due || sum(parts) !== due)
    blame(`RECEIPT says ${parts} = ${read("Total")}, not ${due}:\n${paper}`);
}

// ------------------------------------------------------------------------------------------------------------- the sale

let cashier: Cashier;
let count = 0;

const RINGING = ["product", "product", "product", "customItem", "giftCard", "discount", "change", "remove"] as const;
const MORE = [...RINGING, "noDiscount", "fee"] as const;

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
  const patron = pick(demo.office.patrons.list().filter(({ POINTS }) => POINTS > 1000));
  tell(`attaches ${patron.FULL_NAME}`);
  await at.actions.attachListed(patron).catch((failure) => blame(`NO CUSTOMER ${failure}`));
  at.actions.fireNamedTicket();
}

async function checkCart() {
  for (const what of cashier.check("CART", at.actions.fetchCartItems())) blame(what);
  const button = () => at.actions.fetchCartCharge().total;
  await agree("The guest READS", () => display.actions.fetchCartTotal(), button);
  return button();
}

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
  if (!isReward && state.ticket.promotions.some(({ ID }) => ID === promotion.ID)) return;
  const answer = await (isReward ? actions.takeReward(rule) : actions.applyPromotion(promotion)).catch(
    (failure: Error) => failure.message,
  );
  tell(`${isReward ? rule.NAME : promotion.NAME}: ${answer}, ${before} > ${actions.fetchAmountDue()}`);
}

async function take(amount: number) {
  const { actions } = at;
  actions.updateSourceType("CASH");
  actions.updateSourceContent(amount);
  actions.processSource().catch(ignore);
  const step = () => at.state.checkout.step;
  const isOver = () => ["SPLIT", "PAYMENT", "RECEIPT", "OFFLINE_CONFIRM", "ERROR"].includes(step());
  await until(() => isOver() || !at.state.ticket.uniqueID, 30_000);
  tell(`takes ${amount}: ${step()}`);
}

async function pay() {
  const { actions } = at;
  const button = await checkCart();
  const goods = countGoods(actions.fetchCartItems());
  const order = actions.fetchCartTicket();
  const oldType = order?.TICKET_TYPE_ID;
  tell(`charges ${button}`);
  if (!(await actions.chargeCart().catch((failure) => blame(`NO CHECKOUT ${failure}`)))) return blame("NOT CHARGED");
  const { taxTicketTypeEnabled } = at.state.ticket;
  if (at.state.checkout.step === "TYPE") await chooseType();
  const isSameTax = taxTicketTypeEnabled === at.state.ticket.taxTicketTypeEnabled;
  const extras = () => actions.fetchServiceFeeAmount() + actions.fetchExistingAutoGratuityAmount();
  const goodsDue = actions.fetchAmountDue() - extras();
  if (isSameTax && goodsDue !== button) blame(`CHECKOUT asks for ${goodsDue}, not ${button}; type was ${oldType}`);
  actions.sendDisplay("cart"); // as the step does
  for (let offers = roll(3); offers > 0; offers--) await giveOffer();

  const due = actions.fetchAmountDue();
  await agree(
    "The guest is to PAY",
    () => display.actions.fetchSourceAmount(),
    () => due,
  );
  if (due !== actions.fetchSourceAmount()) blame(`TENDER is ${actions.fetchSourceAmount()}, not ${due}`);
  if (at.state.shop.deviceSettings.FIRE_TICKET_ON_PAYMENT === "1" && !at.state.cart.ticket) {
    actions.fireTicket().catch(ignore);
    if (roll(3) === 0) await pause(2000);
  }
  if (due > 10 && roll(4) === 0) {
    const part = 1 + roll(due - 2);
    actions.splitByAmount(part);
    await take(part);
    if (actions.fetchAmountDue() !== due - part) blame(`LEFT TO PAY ${actions.fetchAmountDue()}, not ${due - part}`);
    actions.giveUpSplit();
  }
  await take(actions.fetchSourceAmount() ?? 0);
  const { step, ticket, errorCode, error } = at.state.checkout;
  if (step !== "RECEIPT" || !ticket) return blame(`NOT PAID ${step} ${errorCode} ${JSON.stringify(error)}`);
  const stored = demo.office.tickets.get(ticket.ID)!;
  const { TOTAL, AMOUNT_PAYED } = stored.PAYMENT_INTENT;
  if (TOTAL !== due || AMOUNT_PAYED !== due) blame(`STORED ${TOTAL}, paid ${AMOUNT_PAYED}, not ${due}`);
  if (countGoods(stored.ITEMS) !== goods) blame(`SOLD ${countGoods(stored.ITEMS)}, not ${goods}`);
  if (stored.ITEMS.some(({ DATE_PAYED }) => !DATE_PAYED)) blame("UNPAID lines");
  await checkReceipt(ticket, due);
  const made = countGoods(stored.ITEMS.filter(isMade));
  await agree(
    "KITCHEN makes",
    () => readCard(stored),
    () => made,
  );
  const others = demo.office.tickets.list().filter(({ ID }) => !known.has(ID) && ID !== ticket.ID);
  if (others.length > 0) blame(`ANOTHER ORDER stays: ${others.map(({ NAME, ITEMS }) => `${NAME} ${describe(ITEMS)}`)}`);
}

let known = new Set<number>();

async function episode(number: number) {
  dice = newDice(SEED * 10_000 + number);
  story = [];
  wrong = [];
  at.alerts.length = 0;
  known = new Set(demo.office.tickets.list().map(({ ID }) => ID));
  cashier = new Cashier(at, dice, tell);
  arrange();
  if (kind.isNamed && roll(2)) await attach();
  await ringUp(2 + roll(4));
  if (kind.isNamed) await attach();
  if (kind.isSaved) await save();
  if (kind.isNamed && roll(2)) await pause(2000);
  await checkCart();
  await ringUp(roll(4));
  if ((kind.isSaved || kind.isNamed) && roll(3) === 0) {
    await save();
    await ringUp(roll(3));
  }
  if (at.actions.fetchCartItems().length > 0) await pay();
  else await at.actions.clearCart().catch((failure) => blame(`NOT CLEARED ${failure}`));
  if (at.alerts.length > 0) blame(`READ ${at.alerts}`);
  at.actions.leaveCheckout();
  const { cart } = at.state;
  if (cart.ticket || !cart.tax || cart.items.length + cart.discounts.length > 0) blame("The cart is not free");
}

test.each(process.env.KIND ? [process.env.KIND] : Object.keys(kinds))(
  "an ordinary customer: %s",
  async (name) => {
    kind = kinds[name as keyof typeof kinds];
    await open();
    const failed: string[] = [];
    for (let number = FIRST; number < FIRST + EPISODES; number++) {
      await episode(number).catch((failure) => blame(`STUCK ${failure.stack}`));
      if (wrong.length === 0) continue;
      failed.push([`=== ${name} SEED=${SEED} FIRST=${number}`, ...story].join("\n"));
      await close(); // the next customer finds no mess
      await open();
    }
    const result = `\n### ${name} SEED=${SEED}: ${failed.length} of ${EPISODES} episodes failed\n`;
    if (process.env.OUT) writeFileSync(process.env.OUT, failed.join("\n\n") + result);
    if (failed.length > 0) throw new Error(failed.sort((a, b) => a.length - b.length)[0]! + result);
  },
  3_000_000,
);
