import { settingsOf } from "../demo/office/settings";
import { startDemo } from "../demo/server";
import { until } from "../tests/until";
import { pair, typeOn } from "./displaySteps";
import { type OpenApp, openApp } from "./harness";
import { chargeLattes, lastPayments, payCash, setDevice } from "./paySteps";
import { typePin } from "./signIn";
import { newestDevice, press, restart, see, tap, untilDrawn } from "./steps";

let register: OpenApp;
let display: OpenApp;
let host: { ID: number };

beforeAll(async () => {
  const demo = await startDemo({ port: 0 });
  const { office } = demo;
  const { LOCATION_ID: ID } = office.devices.get(1)!;
  office.settings.put({ ID, SETTINGS: { ...settingsOf(office, ID), REWARDS_PROMPT: "1" } });
  register = await openApp({ demo });
  host = office.devices.put({ ...newestDevice(demo), NAME: "Window" });
  setDevice(demo, { SIGNATURE_SCREEN: "1" });
  await restart(register.page);
  display = await openApp({ demo });
  await pair(register.page, "Window", display.page);
});

afterEach(() => expect([...register.errors, ...display.errors]).toEqual([]));
afterAll(() => register.demo.close());

/** How high the amount due stands above the lines. */
const HEAD = 192;

const lastMessage = () => register.demo.office.messages.list().at(-1);

test("a regular signs in, takes a reward, signs, tips and gets the receipt, and the register goes on each time", async () => {
  const { page, demo } = register;
  const customer = display.page;
  await press(customer, "Log in");
  await typeOn(customer, "2065550004");
  await press(customer, "Next");
  await see(customer, "You have 148 points");

  await page.getByText("Espresso", { exact: true }).first().click();
  await see(customer, "Espresso");
  await chargeLattes(page, 2);
  await see(page, "Use Patron Rewards");
  await see(customer, "Use Patron Rewards");
  await press(customer, "Yes");
  await tap(customer, "$5 Off");
  await page.getByText("Use Patron Rewards").waitFor({ state: "hidden" });
  await see(customer, "Total Due");

  await tap(page, /^Card$/);
  await see(customer, "Insert, tap, or swipe with Card Reader");
  const reader = demo.reader(host);
  await until(() => reader.action?.type === "process_payment_intent");
  const due = demo.office.intents.list().at(-1)!.amount;
  reader.tap("overcapture");
  await see(customer, "Write your text signatures");
  await press(customer, "Confirm");

  // A display that starts anew finds out by itself where the sale stands.
  await see(customer, "Add a tip?");
  await customer.reload();
  await press(customer, "Custom");
  await typeOn(customer, "150");
  demo.faults.add({ kind: "unreachable", method: "PATCH", path: "displays/state" });
  await press(customer, "Next");
  await see(customer, /didn't reach the register/);
  demo.faults.clear();
  await press(customer, "Next");
  await see(page, "ORDER COMPLETE");
  expect(lastPayments(demo)?.map(([, amount]) => amount)).toEqual([due + 150]);
  expect(demo.office.tickets.list().at(-1)?.DISCOUNTS).toMatchObject([{ REDEEM_RULE_ID: 1 }]);

  await see(customer, "Want a receipt?");
  await tap(customer, /to Account to Auto Claim Rewards/);
  await see(customer, /^Rewards Claimed via \d{4}$/);
  await press(customer, "Email");
  await press(customer, "Next");
  await see(customer, /^You earned \d+ points for this order$/);
  expect(JSON.stringify(lastMessage())).toContain(demo.office.patrons.get(5)?.EMAIL);
  await tap(page, "New Order");
  await see(customer, "Powered by Tavero");
});

test("a stranger makes an account after the sale, and claims its points", async () => {
  const { page, demo } = register;
  const customer = display.page;
  await chargeLattes(page);
  await payCash(page);
  await press(customer, "No Receipt");
  await tap(customer, /^Press here to claim \d+ points/);
  await typeOn(customer, "2062340199");
  await press(customer, "Next");
  await typeOn(customer, "JO LI");
  await press(customer, "Next");
  await see(customer, "Claimed points!");
  await see(page, / claimed \d+ points$/);
  const made = demo.office.patrons.filter(({ PHONE }) => PHONE === "12062340199");
  expect(made).toMatchObject([{ FULL_NAME: "JO LI", ACCOUNT_ID: demo.office.tickets.list().at(-1)?.ACCOUNT_ID }]);
  expect(made[0]!.POINTS).toBeGreaterThan(0);
  await see(customer, "Powered by Tavero");
  await tap(page, "New Order");
});

test("of a long order with a discount, which sorts it, the newest line is in sight", async () => {
  const { page } = register;
  for (let count = 0; count < 9; count++) await page.getByText("Espresso", { exact: true }).first().click();
  await press(page, "Discounts and fees");
  await press(page, "Neighbor 10%");
  await page.getByText("Coffee", { exact: true }).first().click();
  await press(page, "Latte");
  await tap(page, /^Add \$/);
  await untilDrawn(display.page.getByText("Latte"), ({ y, height }) => y > HEAD && y + height < 800);
  await press(page, "Delete order");
  await press(page, "Yes");
});

test("what was rung up during an outage shows once the line is back, though the first question is lost", async () => {
  const { page, demo } = register;
  const endOutage = demo.faults.add({ kind: "unreachable", method: "POST", path: "displays/state" });
  await Promise.all([page.waitForEvent("requestfailed"), page.getByText("Espresso", { exact: true }).first().click()]);
  demo.dropSockets();
  await page.waitForEvent("requestfailed", (request) => request.url().endsWith("displays/state"));
  endOutage();
  await see(display.page, "Espresso");
});

test("a display that starts without a connection stays one, and finds its register later", async () => {
  const endOutage = register.demo.faults.add({ kind: "unreachable", path: "displays/*" });
  await display.page.reload();
  await see(display.page, "Loading Display");
  endOutage();
  await see(display.page, "Espresso");
});

test("the unpair code makes it a register again", async () => {
  await press(display.page, "Attach Account");
  await typeOn(display.page, "647315");
  await press(display.page, "Cancel");
  await typePin(display.page);
  await see(display.page, "Espresso");
});
