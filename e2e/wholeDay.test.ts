// One day at the café, through the screens alone. At its end everything that counts money or stock has to agree with
// what was done.

import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { testCards } from "../demo/counter/keyedCards";
import { newcomers } from "../demo/seed/customers";
import { type Demo, startDemo } from "../demo/server";
import { until } from "../tests/until";
import { pair } from "./displaySteps";
import { type OpenApp, openApp } from "./harness";
import { addProduct, enterKiosk, startOrder } from "./kioskSteps";
import { chargeLattes, keyIn, payCash, splitOff } from "./paySteps";
import {
  allClosed,
  choose,
  chooseOrder,
  choosePhoto,
  dialog,
  enter,
  field,
  givePin,
  openScreen,
  press,
  restart,
  see,
  tap,
} from "./steps";

const { manager, barista, cook } = exampleEmployees;
const { june, priya } = newcomers;
/**
 * Prices are in cents, as the customer pays them: four lattes come to 2056 and split into four
 * times 514.
 */
const LATTE = 514;
const CROISSANT = 428;
/**
 * In cents too: the $200.00 that the drawer's count starts from, and that closeUp leaves in it
 * again.
 */
const FLOAT = 20_000;
const GIFT_CARD = "6006490012345671";

/**
 * The ID is the back office's number for the device, which beforeAll needs to hand a printer to
 * the kitchen.
 */
type Tablet = OpenApp & { ID: number };
let demo: Demo;
let front: Tablet, bar: Tablet, kitchen: Tablet, display: Tablet, kiosk: Tablet;
const tablets: Tablet[] = [];
/** What the tablets wrote to their consoles. */
const said: string[] = [];
/** What the day has taken by each tender, tips included; as the cashiers would have noted it on paper. */
const taken: Record<string, number> = {};
/**
 * Reads and writes the sum in one go, without waiting in between, so sales that run side by side
 * can't lose each other's amounts. Two cash lattes make 514, then 1028.
 */
const note = (tender: string, cents: number) => Object.assign(taken, { [tender]: (taken[tender] ?? 0) + cents });

/**
 * Opens the app as one named device of the shared demo and starts to collect its console. The
 * device is looked up after openApp, and has to be in the office under that name by then. Each
 * tablet also goes into the list that the checks for errors and secrets run over.
 */
async function unpack(name: string): Promise<Tablet> {
  const app = await openApp({ demo, name });
  app.page.on("console", (message) => said.push(message.text()));
  const { ID } = demo.office.devices.find(({ NAME }) => NAME === name)!;
  const tablet = { ...app, ID };
  tablets.push(tablet);
  return tablet;
}

beforeAll(async () => {
  demo = await startDemo();
  await demo.ask("PATCH", `cashbox/v2/${demo.office.drawers.list()[0]!.ID}`, { AMOUNT: FLOAT, CASH_REMAINING: 0 }); // last night
  // The results are assigned by position, so the order of the names has to match that of the
  // devices below. The shared list fills in whatever order the tablets get ready; nothing relies
  // on it.
  [front, bar, kitchen, kiosk, display] = await Promise.all([
    unpack("Counter"),
    unpack("Terrace"),
    unpack("Pass"),
    unpack("Door"),
    unpack("Journey Register"),
  ]);
  const forKiosks = demo.office.printers.find(({ PLATFORMS }) => PLATFORMS.includes("KIOSK"))!;
  demo.office.printers.put({ ...forKiosks, DEVICE_ID: kitchen.ID });
  const cook = async () => {
    await restart(kitchen.page);
    await openScreen(kitchen.page, "Tickets");
  };
  // The kitchen restarts after its printer has been assigned above. All three preparations have to
  // be done before the first sale: the kitchen shows its tickets, the kiosk is in its own mode,
  // and the display belongs to the counter.
  await Promise.all([cook(), enterKiosk(kiosk.page, "4711"), pair(front.page, "Counter", display.page)]);
}, 600_000);
afterAll(() => demo.close());

// The steps share one office and one record of takings, so their order matters. Those that run
// together use different tablets: two of them tapping on one page would disturb each other. The
// checks come after the drawer is closed, when no more sales are made.
test("a day at the café adds up to the cent", async () => {
  await openUp();
  await sellFirstLatte();
  await Promise.all([sellByCard(), sellAtBar(), orderAtKiosk()]);
  // Five orders so far: the first latte, the one by card, two at the bar and one from the kiosk. A
  // further sale above changes this number.
  await cookOrders(5);
  await keepTab();
  await loseConnection();
  await Promise.all([sendDeliveryOut(), sellWithoutConnection()]);
  // Four more: the tab, which counts once although it was sent twice, the delivery and the two
  // sold offline. The refund and the waste are entered on the other two tablets meanwhile.
  await Promise.all([cookOrders(4), refund(), recordWaste()]);
  await closeUp();
  await checkTheBooks();
  await checkTheReports();
  await checkSecrets();
  expect(tablets.flatMap(({ errors }) => errors)).toEqual([]);
}, 1_200_000);

async function punch(page: Page, pin: string) {
  await openScreen(page, "Time Clock");
  await page.getByPlaceholder("Enter Employee Pin").fill(pin);
  await tap(page, "Punch In/Out");
}

async function openUp() {
  const { page } = front;
  // The cook is the one who clocks in here. closeUp clocks out the barista and the manager as
  // well, so these two have to be at work already when the day starts.
  await punch(page, cook.PIN);
  await press(page, "Clock In");
  await tap(page, "Open Checklist");
  await page.getByRole("checkbox", { name: "Switch on the espresso machine" }).click();
  for (const name of ["Right", "With heaters"]) await page.getByRole("radio", { name, exact: true }).click();
  await choose(page, "Select Option", "Sumatra");
  const readings = {
    "Gallons of milk": "12",
    "Milk fridge": "3",
    "Soup of the day": "Leek",
    "For the afternoon": "Oats",
  };
  for (const [name, text] of Object.entries(readings)) {
    await page.getByRole("textbox", { name }).click();
    // The line break is typed as the Enter key, which ends each entry.
    await page.keyboard.type(`${text}\n`);
  }
  await page.getByRole("radio", { name: "Yes" }).click();
  await page.getByRole("textbox", { name: "Notes" }).fill("On time");
  await tap(page, "Done");
  await press(page, "Take a Picture");
  await choosePhoto(page);
  await see(page, "10 / 10");
  await tap(page, "Complete Checklist");
  await tap(page, "Yes");
  await givePin(page, "Enter employee pin", cook.PIN);
  // The run has to be finished in the back office too, not just on the screen, before the day goes
  // on.
  await until(() => demo.office.checklistRuns.find(({ DATE_END }) => DATE_END));
  await allClosed(page);

  await openScreen(page, "Cash");
  // No amount is typed for the new drawer, yet the count at closing starts from FLOAT: what
  // beforeAll set has to carry over.
  await tap(page, "New Drawer");
  await press(page, "Submit");
  await allClosed(page);
  await openScreen(page, "Register");
}

/** The customer holds a card to this tablet's reader. */
async function tapCard(tablet: Tablet) {
  const reader = demo.reader(tablet);
  // A card can be held to the reader once it is busy with a payment. Tapping earlier would meet a
  // reader that has nothing to collect yet.
  await until(() => reader.action?.type === "process_payment_intent" && reader.action.status === "in_progress");
  reader.tap("overcapture");
}

async function sellFirstLatte() {
  const { page } = front;
  await chargeLattes(page);
  await payCash(page);
  // The one receipt that is printed all day. checkTheBooks expects number 101, this order, alone
  // on the printer at the front counter.
  await tap(page, "Print");
  await tap(page, "New Order");
  note("CASH", LATTE);
}

async function sellByCard() {
  const { page } = front;
  await chargeLattes(page);
  await tap(page, /^Card$/);
  await tapCard(front);
  // The customer picks the tip on the second screen after the card was read, so the payment ends
  // at 514 + 100 = 614.
  await tap(display.page, "$1.00");
  await see(display.page, "Want a receipt?");
  await tap(page, "New Order");
  note("CARD_PRESENT", LATTE + 100);
}

async function sellAtBar() {
  // A regular: one drink for her points, and the other one on the account of her firm.
  await chargeLattes(bar.page, 2);
  await tap(bar.page, "+ Patron or Name");
  await bar.page.getByRole("tab", { name: "Attach Patron" }).click();
  await enter(bar.page, "Phone, email or name", june.PHONE!.slice(1));
  await allClosed(bar.page);
  await press(bar.page, "Rewards");
  await tap(bar.page, "$5 Off");
  await press(bar.page, "Billing");
  await tap(bar.page, /Harbor Books/);
  await tap(bar.page, "New Order");
  // Written out, as it doesn't follow from the constants: two lattes are 1028, and with the reward
  // 487 goes on the account, not 1028 - 500 = 528.
  note("BILLING", 487);

  // Four friends: cash, a gift card, a meal voucher and a keyed card.
  await chargeLattes(bar.page, 4);
  await tap(bar.page, "Split");
  // Each part is split off and paid before the next one. Three times 514 from 2056 leaves 514,
  // which the last friend pays as the remainder without an amount being typed.
  await splitOff(bar.page, String(LATTE));
  await payCash(bar.page);
  await splitOff(bar.page, String(LATTE));
  await tap(bar.page, "Gift Card");
  // The last eight digits, 12345671, are enough to have the whole card offered, which is then
  // tapped by its full number.
  await bar.page.getByLabel("Card number").fill(GIFT_CARD.slice(-8));
  await tap(bar.page, "6006 4900 1234 5671");
  await tap(bar.page, "Yes");
  await tap(bar.page, "No Tip");
  await splitOff(bar.page, String(LATTE));
  await tap(bar.page, "Other");
  await tap(bar.page, "Meal Voucher");
  await tap(bar.page, "No Tip");
  await tap(bar.page, /^Remainder/);
  await tap(bar.page, "Manual Card");
  await keyIn(bar.page, testCards.good.number);
  await tap(bar.page, "No Tip");
  await tap(bar.page, "New Order");
  for (const tender of ["CASH", "E_GIFT_CARD", "CUSTOM_TYPE", "CARD_NOT_PRESENT"]) note(tender, LATTE);
}

async function orderAtKiosk() {
  const { page } = kiosk;
  await startOrder(page, priya.PHONE!);
  await addProduct(page, "Coffee", "Latte");
  await tap(page, /^View Cart/);
  await tap(page, /^Proceed to Checkout/);
  await tapCard(kiosk);
  await tap(page, /^No tip/i);
  await see(page, "Order Confirmed, Priya!");
  await tap(page, "Done");
  // Adds to the same tender as the sale at the counter: 614 + 514 = 1128 by card in all.
  note("CARD_PRESENT", LATTE);
}

async function ringUpCroissant(page: Page) {
  await page.getByRole("tab", { name: "Bakery" }).click();
  await press(page, "Butter Croissant");
  await tap(page, /^Add \$/);
}

/** The kitchen makes all that it has got. */
async function cookOrders(count: number) {
  for (let left = count; left > 0; left--) {
    await see(kitchen.page, `Received Tickets (${left})`);
    await kitchen.page.getByRole("button", { name: "Start Ticket" }).first().click();
    await tap(kitchen.page, "Close Ticket");
    await see(kitchen.page, "In-Progress tickets (0)");
    await kitchen.page.waitForTimeout(350); // the next order has just moved up, and is read before it is tapped
  }
}

/**
 * One order passes through two tablets: the counter opens it and sends a first croissant, the bar
 * adds a second and takes the money for both.
 */
async function keepTab() {
  await press(front.page, "New Ticket");
  await field(front.page, "Order Name").fill("Window");
  await press(front.page, "Create");
  await allClosed(front.page);
  await ringUpCroissant(front.page);
  await tap(front.page, "Save & Send");
  // Once the kitchen has the tab, it has gone through the back office, and the bar can look for
  // it.
  await see(kitchen.page, /Window$/);

  await chooseOrder(bar.page, /Window/);
  await ringUpCroissant(bar.page);
  await tap(bar.page, /^Charge/);
  await payCash(bar.page);
  await tap(bar.page, "New Order");
  // The whole tab is paid at the bar, 2 × 428 = 856. Nothing was taken when the counter saved it.
  note("CASH", 2 * CROISSANT);
}

async function sendDeliveryOut() {
  const { page } = front;
  await ringUpCroissant(page);
  await press(page, "New Ticket");
  await field(page, "Order Name").fill("Hugo");
  await page.getByRole("radio", { name: "Delivery" }).click();
  await field(page, "Address").fill("124 Map");
  await tap(page, /^124 Maple Avenue/);
  // The address typed above is just the start of one. The form has to have taken over the
  // suggestion before the order is created.
  await page.getByLabel("Delivery address").waitFor();
  await press(page, "Create");
  await allClosed(page);
  await tap(page, /^Charge/);
  await payCash(page);
  await tap(page, "New Order");
  // 428 for the croissant and 150 on top make 578.
  note("CASH", CROISSANT + 150); // its packaging

  await openScreen(page, "Delivery");
  const driver = async (button: string) => {
    await tap(page, button);
    await enter(page, "Enter employee pin", barista.PIN);
    await allClosed(page);
  };
  await driver("+ Add Driver");
  await page.getByRole("checkbox", { name: "Hugo" }).click();
  await press(page, "Assign");
  await choose(page, "Click to select", barista.FULL_NAME);
  await tap(page, "Submit");
  // Starting and ending a run both begin with a tap on the driver's name, once the dialog before
  // has closed.
  for (const step of ["Start Run", "End Run"]) {
    await allClosed(page);
    await tap(page, barista.FULL_NAME);
    await tap(page, step);
  }
  await allClosed(page);
  await driver("- Remove Driver");
  await openScreen(page, "Register");
}

/** The back office restarts, and one tablet doesn't find it again. */
async function loseConnection() {
  await bar.context.setOffline(true);
  await demo.restart();
  await see(bar.page, /^You are offline/);
  // The counter sells the delivery next, so the others have to be connected again first. The bar
  // stays offline; sellWithoutConnection waits for a fourth connection when it returns.
  await until(() => demo.connectedSockets() >= 3);
}

async function sellWithoutConnection() {
  const { page, context } = bar;
  // Both ways to pay take just the page, so the same sale can be made twice: once with cash, once
  // with a keyed card.
  for (const pay of [payCash, payByKeyedCard]) {
    await ringUpCroissant(page);
    await tap(page, /^Charge/);
    await tap(page, "Confirm");
    await tap(page, "To Go");
    await pay(page);
    await tap(page, "New Order");
  }
  // Looked at while both orders still wait on the tablet, one of them paid with a keyed card.
  // Later they are processed, and what was stored in between could be gone.
  await checkSecrets();
  await context.setOffline(false);
  await restart(page);
  await tap(page, /offline/i);
  await tap(page, "Process Orders");
  await tap(page, "Yes");
  // One line for each of the two orders. Leaving the list before both are done would let the day
  // go on with sales that the office lacks.
  await until(async () => (await page.getByText("Register Order: Done").count()) === 2);
  await tap(page, "Done");
  await tap(page, "Back");
  await until(() => demo.connectedSockets() >= 4);
  note("CASH", CROISSANT);
  note("CARD_NOT_PRESENT", CROISSANT);
}

async function payByKeyedCard(page: Page) {
  await tap(page, "Manual Card");
  await keyIn(page, testCards.good.number);
  await tap(page, "No Tip");
}

/** The morning's first latte was cold. */
async function refund() {
  const { page } = front;
  await openScreen(page, "Transactions");
  // The first order of the day, paid in cash. The refund isn't taken off the noted takings, which
  // stay gross; inDrawer subtracts it, and the reports show it in a row of its own.
  await tap(page, "#101 ");
  await press(page, "Refund");
  await page.getByRole("checkbox").first().click();
  await tap(page, /^Refund \$/);
  await tap(page, "Done");
  await see(page, `${toDollars(LATTE, true)} Cash Refund`);
  await tap(page, "Confirm");
  await allClosed(page);
}

async function recordWaste() {
  const { page } = bar;
  await openScreen(page, "Supply Chain");
  await page
    .getByRole("button")
    .filter({ hasText: /^Whole Milk/ })
    .click();
  await press(page, "Record Waste");
  await page.getByLabel("Employee PIN").last().fill(cook.PIN);
  await field(page, "Quantity to Waste").fill("1.5");
  await choose(page, "Unit", "l");
  await choose(page, "Waste Type", "Spilled");
  await press(page, "Record Waste");
  await allClosed(page);
  // The 1.5 l are taken from a stock of 60 l.
  await see(page, "58.5 l");
}

/**
 * A function, because the takings grow until the evening. Then it gives 20000 + 2890 - 514 =
 * 22376, or $223.76: the float and all cash sales, less the refunded latte.
 */
const inDrawer = () => FLOAT + taken.CASH! - LATTE;

async function closeUp() {
  const { page } = front;
  for (const { PIN } of [cook, barista, manager]) {
    // The screen is opened for the first of the three and stays open for the others.
    if (PIN === cook.PIN) await openScreen(page, "Time Clock");
    await page.getByPlaceholder("Enter Employee Pin").fill(PIN);
    await tap(page, "Punch In/Out");
    await press(page, "Clock Out");
    await see(page, "Hours Worked");
    await press(page, "Close");
    await allClosed(page);
  }
  // The day's tip belongs to all three.
  for (const { FULL_NAME } of [cook, barista, manager]) {
    await tap(page, new RegExp(`${FULL_NAME}.*Requires Tip Payout`));
    await givePin(page, "Enter Manager Pin", manager.PIN);
    await tap(page, "Confirm Tips");
    await allClosed(page);
  }

  await openScreen(page, "Cash");
  await tap(page, "Close drawer");
  // Counted exactly as expected, so the drawer closes without a difference.
  await dialog(page).getByLabel("Enter Amount in Drawer").fill(toDollars(inDrawer()));
  await dialog(page).getByLabel("Cash Remaining in Drawer").fill("200.00");
  await press(page, "Submit");
  await allClosed(page);
}

async function checkTheBooks() {
  const { tickets, intents, drawers, giftCards, timesheets, products } = demo.office;
  const payments = tickets.list().flatMap(({ PAYMENT_INTENT }) => PAYMENT_INTENT.PAYMENTS);
  const paidBy = (tender: string) => sum(payments.filter(({ TYPE }) => TYPE === tender).map(({ AMOUNT }) => AMOUNT));
  // Compares tender by tender, for example 2890 in cash and 1128 by card. A tender that was paid
  // but never noted fails here as well, and so does one noted but not paid. Several payments of
  // one type give the same key with the same sum.
  expect(Object.fromEntries(payments.map(({ TYPE }) => [TYPE, paidBy(TYPE)]))).toEqual(taken);
  expect(sum(tickets.list().map(({ PAYMENT_INTENT }) => PAYMENT_INTENT.TOTAL))).toBe(sum(Object.values(taken)));

  expect(intents.filter(({ status }) => status !== "succeeded")).toEqual([]);
  // Cards alone go through payment intents: 1128 present and 942 keyed make 2070. A payment made
  // twice, say when the offline orders are processed, would raise this sum.
  expect(sum(intents.list().map(({ amount }) => amount))).toBe(taken.CARD_PRESENT! + taken.CARD_NOT_PRESENT!);
  expect(drawers.list().at(-1)).toMatchObject({ AMOUNT_EXPECTED: inDrawer(), AMOUNT_CLOSE: inDrawer() });
  // The card held 2500 at the start, so 1986 are left.
  expect(giftCards.find(({ PAN_ID }) => PAN_ID === GIFT_CARD)!.BALANCE).toBe(2500 - taken.E_GIFT_CARD!);
  expect((await demo.ask("GET", "billing/bill_example1")).data.TOTAL).toBe(taken.BILLING);
  expect(sum(timesheets.list().map(({ AMOUNT_TIPS_PAYED }) => AMOUNT_TIPS_PAYED))).toBe(100);
  const { croissant } = exampleProducts;
  // Two on the tab, one delivered and two sold offline.
  expect(products.get(croissant.ID)!.INVENTORY).toBe(croissant.INVENTORY! - 5);

  // A slip for the kitchen of each order, two of the tab, and the one receipt that was asked for.
  const numbersOn = (printer: string) =>
    demo.printers
      .find(({ name }) => name === printer)!
      .slips.flatMap(({ TEXT }) => /^#(\d+)/m.exec(TEXT)?.[1] ?? [])
      .map(Number)
      .sort();
  const tab = tickets.find(({ NAME }) => NAME === "Window")!;
  expect(numbersOn("Kitchen")).toEqual([...tickets.list(), tab].map(({ TICKET_NUMBER }) => TICKET_NUMBER).sort());
  expect(numbersOn("Front Counter")).toEqual([101]);
}

async function checkTheReports() {
  const { page } = front;
  // All tenders with the tip, before the refund: 6475 cents.
  const collected = toDollars(sum(Object.values(taken)), true);
  await openScreen(page, "Reports");
  await tap(page, "Enter PIN");
  await givePin(page, "Enter employee pin", manager.PIN);
  await tap(page, "Print Daily Summary");
  // Undefined until the slip has been printed, which is what the wait below relies on. Runs of
  // spaces shrink to one, so a row can be compared without knowing how wide the paper is.
  const printed = () =>
    demo.office.slips.find(({ TEXT }) => TEXT.includes("Total Collected"))?.TEXT.replace(/ +/g, " ");
  await until(printed);
  for (const row of [`Total Collected ${collected}`, "Refunds ($5.14)", "Tips $1.00"]) expect(printed()).toContain(row);
  await tap(page, "Confirm");

  await tap(page, "Sales Summary");
  for (const figure of [collected, "($5.14)", toDollars(taken.CASH, true), toDollars(taken.BILLING, true)])
    await see(page, figure);
}

/** Nothing that pays or signs in lies about on a tablet, or has gone to the error reports. */
async function checkSecrets() {
  const { sessions, devices, displays, reports } = demo.office;
  const stored = await Promise.all(tablets.map(({ context }) => context.storageState({ indexedDB: true })));
  // A tablet's own credentials lie in what stands for its secure storage.
  const isKeptOnPurpose = ({ name }: { name: string }) => /credentials|-token$/.test(name);
  // Leaves out the credentials in local storage alone; whatever lies in IndexedDB is searched in
  // full.
  const kept = stored
    .flatMap(({ origins }) => origins)
    .map((origin) => ({ ...origin, localStorage: origin.localStorage.filter((item) => !isKeptOnPurpose(item)) }));
  // Stored values are often JSON inside JSON, where each quote gets backslashes. Without them, a
  // search for a quoted word such as "cvc" finds it at any depth.
  const all = JSON.stringify([kept, said, reports.list()]).replaceAll("\\", "");
  // PINs are looked for with their quotes: so few digits could otherwise turn up inside a longer
  // number or a time.
  const secrets = [
    ...[testCards.good.number, GIFT_CARD, "4242 4242", '"cvc"', '"737"'],
    ...[manager, barista, cook].map(({ PIN }) => `"${PIN}"`),
    ...sessions.list().map(({ ID }) => ID),
    ...devices.list().map(({ UNIQUE_ID }) => UNIQUE_ID!),
    ...displays.list().map(({ SECRET_ID }) => SECRET_ID),
  ];
  // Comparing the list, not its length, makes a failure name what was found.
  expect(secrets.filter((secret) => all.includes(secret))).toEqual([]);
}
