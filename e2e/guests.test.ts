import type { Page } from "playwright-core";
import { newcomers } from "../demo/seed/customers";
import { until } from "../tests/until";
import { pair, typeOn } from "./displaySteps";
import { openApp } from "./harness";
import { addProduct, enterKiosk, givePhone, startOrder } from "./kioskSteps";
import { chargeLattes, lastPayments, payCash } from "./paySteps";
import { newestDevice, openScreen, press, restart, see, tap } from "./steps";

const { priya } = newcomers;
const JUNE = "2062340188";

/** What can be read on the screen, also where a guest has typed it. */
const readAll = (page: Page) =>
  page.evaluate<string>("document.body.innerText + [...document.querySelectorAll('input')].map(({ value }) => value)");

async function expectNothingOf({ FULL_NAME, EMAIL }: typeof priya, page: Page) {
  const text = await readAll(page);
  for (const word of [FULL_NAME.split(" ")[0]!, EMAIL!, "points for this order"]) expect(text).not.toContain(word);
}

test("who comes next at a register and its display sees, pays and earns nothing of a guest who left at any step", async () => {
  const register = await openApp();
  const { page, demo } = register;
  const host = demo.office.devices.put({ ...newestDevice(demo), NAME: "Window" });
  await restart(page);
  const display = await openApp({ demo });
  const guest = display.page;
  await guest.clock.install();
  await pair(page, host.NAME, guest);
  const walkAway = async () => {
    await guest.clock.fastForward(31_000);
    await see(guest, "Log in");
    await expectNothingOf(priya, guest);
  };
  const pointsOf = (phone: string) => demo.office.patrons.find(({ PHONE }) => PHONE === phone)?.POINTS;

  // The first one is known, and leaves while their address stands there. Nobody has pressed "New Order" yet.
  await press(guest, "Log in");
  await typeOn(guest, priya.PHONE!.slice(1));
  await press(guest, "Next");
  await see(guest, `Welcome back ${priya.FULL_NAME}`);
  await chargeLattes(page);
  await payCash(page);
  await press(guest, "Email");
  await see(guest, priya.EMAIL!);
  await walkAway();
  await tap(page, "New Order");

  // The second one is a stranger, and leaves their points to whoever wants them.
  await chargeLattes(page);
  await payCash(page);
  await press(guest, "No Receipt");
  await see(guest, /^Press here to claim/);
  await walkAway();
  await tap(page, "New Order");

  // The third one pays their own order in full, and has only its points.
  await press(guest, "Sign up");
  await typeOn(guest, JUNE);
  await press(guest, "Next");
  await typeOn(guest, "JUNE");
  await press(guest, "Next");
  await see(guest, "Welcome back JUNE");
  await see(guest, "You have 0 points");
  await chargeLattes(page);
  await payCash(page);
  await press(guest, "No Receipt");
  await see(guest, "Thank You, JUNE");
  expect(lastPayments(demo)).toEqual([["CASH", 514]]);
  expect([pointsOf(priya.PHONE!), pointsOf(`1${JUNE}`)]).toEqual([priya.POINTS + 4, 4]);

  // Nor can everybody read all night what was served last.
  await tap(page, "New Order");
  await page.getByRole("button", { name: "Latte", exact: true }).first().click();
  await tap(page, /^Add \$/);
  await see(guest, "Latte");
  await openScreen(page, "Settings");
  await tap(page, "Log out");
  await tap(page, "Yes");
  await see(guest, "Log in");
  expect(await readAll(guest)).not.toContain("Latte");
  expect([...register.errors, ...display.errors]).toEqual([]);
  await display.close();
  await register.close();
});

test("nor does the next one at a kiosk", async () => {
  const { page, demo, errors, close } = await openApp();
  const reader = demo.reader(newestDevice(demo));
  await page.clock.install();
  await enterKiosk(page);
  const walkAway = async () => {
    await page.clock.fastForward(121_000);
    await see(page, "Are you still there?");
    await page.clock.fastForward(21_000);
    await press(page, "Start Order");
    await expectNothingOf(priya, page);
  };

  await startOrder(page, priya.PHONE!);
  await addProduct(page, "Coffee", "Latte");
  await tap(page, /^View Cart/);
  await tap(page, /^Proceed/);
  await until(() => reader.action?.payment);
  await walkAway();

  await givePhone(page, priya.PHONE!.slice(1));
  await tap(page, "Yes");
  await addProduct(page, "Coffee", "Latte");
  await tap(page, /^View Cart/);
  await tap(page, "Redeem Rewards");
  await tap(page, "Free Coffee");
  await see(page, "FREE!");
  await walkAway();

  await givePhone(page, JUNE);
  await page.getByLabel("Customer Name").fill("June");
  await page.keyboard.press("Enter");
  await see(page, "Welcome June, add items to checkout!");
  await addProduct(page, "Coffee", "Espresso");
  await tap(page, /^View Cart - 1 items/);
  await tap(page, /^Proceed/);
  await until(() => reader.action?.status === "in_progress");
  reader.tap("overcapture");
  await tap(page, "No tip");
  await see(page, "Order Confirmed, June!");
  const tickets = demo.office.tickets.list();
  expect(tickets.map(({ NAME, ITEMS }) => [NAME, ITEMS[0]!.NAME])).toEqual([["June", "Espresso"]]);
  expect(demo.office.patrons.get(priya.ID)?.POINTS).toBe(priya.POINTS);
  const held = demo.office.intents.list().filter(({ status }) => status !== "canceled");
  expect(held).toHaveLength(1);
  expect(errors).toEqual([]);
  await close();
});
