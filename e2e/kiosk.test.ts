/*
 * Plays customers at a kiosk from the phone number to the confirmation, against a demo back office
 * whose records, readers and connections the tests change along the way. The first test runs a
 * kitchen register and a kiosk on one demo, so an order from the kiosk can be followed to the
 * ticket screen and the printer. The second keeps to one kiosk and breaks requests at chosen
 * moments. Both lean on order: a fault is set before the step that is to meet it, and a reader is
 * answered only once it has been asked.
 */
import type { Page } from "playwright-core";
import { exampleReader } from "@/records/examples/devices";
import { exampleProducts } from "@/records/examples/products";
import { findWaiting, holdToHandheld } from "../demo/counter/otherReaders";
import { newcomers } from "../demo/seed/customers";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { addProduct, enterKiosk, givePhone, startOrder } from "./kioskSteps";
import { lastPayments, setDevice } from "./paySteps";
import { typePin } from "./signIn";
import { enter, newestDevice, openScreen, press, restart, see, tap } from "./steps";

process.env.PLAIN = "1"; // the back office sends no more than it has to

const { priya } = newcomers;
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });

test("a new customer orders and pays alone, a regular pays with points, and staff leave with their PIN", async () => {
  const { page: kitchen, demo, close } = await openApp();
  // The kiosk printer is handed to the kitchen register. This has to come before the second app
  // opens, because the newest device is the kiosk from then on.
  const forKiosks = demo.office.printers.find(({ PLATFORMS }) => PLATFORMS.includes("KIOSK"))!;
  demo.office.printers.put({ ...forKiosks, DEVICE_ID: newestDevice(demo).ID });
  // The printer was changed in the back office behind the running app, so the register starts
  // again before it is needed.
  await restart(kitchen);
  await openScreen(kitchen, "Tickets");
  const { page, errors, close: closeKiosk } = await openApp({ demo });
  // By now the newest device is the kiosk, so this is the reader of the kiosk and not of the
  // kitchen.
  const reader = demo.reader(newestDevice(demo));
  // The PIN is filled in with an x in it, yet 4711 is what opens the way out at the end of this
  // test.
  await enterKiosk(page, "47x11");

  await tap(page, "Start Order");
  await givePhone(page, "4155550777");
  await enter(page, "Customer Name", "Nell Quimby");
  await see(page, "Welcome Nell, add items to checkout!");
  // Misspelt on purpose: the search has to find Cappuccino all the same.
  await page.getByPlaceholder("Search").fill("capucino");
  await tap(page, /^Cappuccino \$/);
  await page.getByRole("checkbox", { name: "Oat Milk" }).click();
  // A double click must add one drink, which the count in "View Cart - 1 items" confirms.
  await button(page, /^Add to Cart/).dblclick();
  await tap(page, "View Cart - 1 items");
  await tap(page, /^Cappuccino Oat Milk/);
  await press(page, "More Quantity");
  // Two at $5.30 make $10.60.
  await tap(page, "Update Item $10.60");
  await page.keyboard.press("Escape"); // the tablet's back button leads nowhere
  await tap(page, "Proceed to Checkout - $11.48");
  await until(() => reader.action?.payment);
  reader.decline();
  await see(page, "Payment Declined");
  // After the decline the kiosk asks the reader again by itself. A tap before that would find no
  // payment to answer.
  await until(() => reader.action?.status === "in_progress");
  reader.tap("overcapture");
  // The tip is reckoned on the total to pay: 20% of $11.48 is $2.296, shown as $2.30. Together
  // they make $13.78, the 1378 cents expected below.
  await tap(page, "20% $2.30");
  await see(page, "Order Confirmed, Nell!");
  expect(lastPayments(demo)).toEqual([["CARD_PRESENT", 1378]]);
  await tap(page, "Email or Text Receipt");
  await tap(page, "Send Receipt");
  // The receipt writes the quantity with "×" and the kitchen slip with a plain "x", so the two
  // searches differ.
  await until(() => demo.office.messages.list().some((message) => JSON.stringify(message).includes("2 × Cappuccino")));
  await kitchen.getByText("Nell Quimby").first().waitFor();
  await until(() => demo.printers.some(({ slips }) => slips.some(({ TEXT }) => TEXT.includes("2x Cappuccino"))));
  await tap(page, "Done");

  await startOrder(page, priya.PHONE!);
  await addProduct(page, "Coffee", "Latte");
  await addProduct(page, "Coffee", "Cortado");
  // The stock runs out while a Cortado is already in the cart, so it is the step to checkout that
  // has to notice.
  demo.office.products.put({ ...exampleProducts.cortado, INVENTORY: 0 }); // the last one goes at the counter
  await tap(page, /^View Cart/);
  await tap(page, /^Proceed/);
  await see(page, /enough left of: Cortado/);
  await tap(page, "Confirm");
  await press(page, "Remove Cortado");
  await tap(page, "Yes");
  await press(page, "Back");
  // Back at the menu the tile itself must have followed the stock and be disabled.
  await page.getByRole("button", { name: /^Cortado.*Out of Stock/, disabled: true }).waitFor();
  await tap(page, /^View Cart/);
  await tap(page, "Redeem Rewards");
  await tap(page, "Free Coffee");
  await see(page, "FREE!");
  await tap(page, "Complete Order");
  await see(page, "Order Confirmed, Priya!");
  // The points cover the whole order, so a single REWARD payment is recorded and the card reader
  // has no part in it.
  expect(lastPayments(demo)).toEqual([["REWARD", 514]]);
  expect(demo.office.tickets.list().at(-1)!.LOYALTY).toMatchObject({ POINTS_REDEEMED: 60 });
  await tap(page, "Done");

  await tap(page, "Start Order");
  // Four digits that are not the exit PIN are treated as a bad phone number and give nothing away
  // about a PIN.
  await givePhone(page, "1111");
  await see(page, "Please input a valid phone number.");
  demo.cutInternet(); // now they need it as a register
  // The reload makes the kiosk start without a connection, so the exit PIN has to be known to the
  // device itself.
  await page.reload();
  await tap(page, "Start Order");
  await givePhone(page, "4711");
  await typePin(page);
  expect(errors).toEqual([]);
  await closeKiosk();
  await close();
});

test("a kiosk that starts before its router takes cards on a handheld, and an order given up leaves nothing", async () => {
  const { page, demo, errors, close } = await openApp();
  const SERIAL_NUMBER = "EX-KIOSK";
  const TARGET_DEVICE_ID = newestDevice(demo).ID;
  // The reader and the handheld below share one serial number, and the reader names this device as
  // its target. That is how a payment started here finds its way to the handheld.
  demo.office.cardReaders.put({ ...exampleReader, ID: 77, TYPE: "BLUETOOTH", SERIAL_NUMBER, TARGET_DEVICE_ID });
  demo.office.handhelds.put({ ID: SERIAL_NUMBER, ON: true, BATTERY: 1 });
  // Set before kiosk mode is entered, so the kiosk's first requests for its own data fail.
  const endOutage = demo.faults.add({ kind: "unreachable", path: "kiosk" });
  await enterKiosk(page);
  setDevice(demo, { WIFI_READER: "" });
  endOutage();
  const band = page.getByText("No Reader Connected");
  // Waiting for the band to show comes first: waiting only for its absence could succeed before it
  // had ever appeared.
  await band.waitFor();
  await band.waitFor({ state: "detached" });

  // An answer that comes after "Exit" starts nothing.
  const answer = demo.faults.add({ kind: "hold", path: "terminal/patron" });
  await tap(page, "Start Order");
  // Drops the leading 1 of the stored number, since customers type ten digits.
  await givePhone(page, priya.PHONE!.slice(1));
  await press(page, "Exit");
  // The held answer about Priya is let go only after "Exit". The next order then has to begin at
  // an empty phone field, which givePhone below relies on.
  answer();
  await tap(page, "Start Order");
  const endSilence = demo.faults.add({ kind: "unreachable", path: "terminal/patron" });
  await givePhone(page, "4155550160");
  await see(page, /^We can’t take orders right now/);
  endSilence();
  // The number is still in its field after the failure, so pressing Enter again is enough once the
  // connection is back.
  await press(page, "Enter");
  await enter(page, "Name", "Uma");
  await addProduct(page, "Coffee", "Espresso");
  // Ten digits were typed and the number is stored with the 1 in front.
  expect(demo.office.patrons.find(({ PHONE }) => PHONE === "14155550160")?.FULL_NAME).toBe("Uma");

  await tap(page, /^View Cart/);
  await tap(page, /^Proceed/);
  const isAsked = () => findWaiting(demo.office, SERIAL_NUMBER);
  await until(isAsked);
  holdToHandheld(demo.office, SERIAL_NUMBER, "declined");
  await see(page, "Payment Declined");
  // The handheld has to be asked anew after the decline before it can be answered a second time.
  await until(isAsked);
  // Set between the request and the card, so that the payment goes through on the handheld but the
  // order cannot be stored.
  demo.faults.add({ kind: "unreachable", method: "POST", path: "tickets" });
  holdToHandheld(demo.office, SERIAL_NUMBER, "plain"); // which can't be tipped: nobody is asked
  await see(page, "Processing Error");
  await press(page, "Back");
  await see(page, "Cart Review");
  await press(page, "Back");
  await tap(page, "Exit Order");
  await tap(page, "Yes");
  // This also holds for an empty list, which is why the next line checks that there is exactly one
  // intent. The declined try and the second one share it.
  await until(() => demo.office.intents.list().every(({ status }) => status === "canceled"));
  expect([demo.office.intents.list().length, demo.office.tickets.list().length]).toEqual([1, 0]);

  demo.faults.add({ kind: "refuse", path: "terminal/patron", error: "DEVICE_INVALID" });
  await tap(page, "Start Order");
  await givePhone(page, "4155550160");
  await button(page, "Login").waitFor();
  // The login has to outlast a reload: a device that was refused must not come back as a kiosk.
  await page.reload();
  await button(page, "Login").waitFor();
  expect(errors).toEqual([]);
  await close();
});
