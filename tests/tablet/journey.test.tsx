/*
 * Drives the whole app through a working day at the demo back office: sales, settings, reports, an
 * outage, every screen, and then the same tablet as a customer display and as a kiosk. The tests
 * share one demo and one tablet and go on from where the last one stopped, so their order matters.
 * The counts of sales rest on it, and so does the list of checkout steps already seen. Most tests
 * on the register therefore end with a new order or back on a known screen.
 */
import { screens } from "@/app/screens";
import { examplePatrons } from "@/records/examples/customers";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import {
  type BackOffice,
  become,
  leavesByBackButton,
  openFirstRecord,
  openReports,
  openScreen,
  openSettings,
  openSettingsPages,
  putAside,
  run,
  see,
  signIn,
  state,
  switchOff,
  switchOn,
  tap,
  tapBeside,
  type,
  unlock,
  unpack,
  until,
} from "./tablet";

let demo: BackOffice;
beforeAll(async () => {
  demo = await unpack();
  switchOn();
  await signIn(demo);
}, 600_000); // in a fresh clone the whole app is transformed first
afterAll(async () => {
  switchOff();
  await demo.close();
});

/** What this tablet has sold. */
function sales() {
  // The last device on the office's list counts as this tablet, so a device added after it would
  // change whose sales are found.
  const { ID } = demo.office.devices!.list().at(-1)!;
  return demo.office.tickets!.list().filter(({ DEVICE_ID }) => DEVICE_ID === ID);
}

async function payCash() {
  await tap("To Go");
  await tap("Cash");
  await tap("$20.00");
}

test("a cash sale is paid, and its receipt comes out of the printer", async () => {
  await tap("Espresso");
  await tap(/^Charge \$/);
  await payCash();
  await see("CHANGE DUE");
  await tap("Print");
  // The slip comes some time after the tap, so the list is read again until one has the text.
  // Other slips may lie there, too.
  await until(() =>
    expect(demo.office.slips!.list().map(({ TEXT }) => TEXT)).toContainEqual(expect.stringContaining("Change Due")),
  );
  await tap("New Order");
  expect(sales()).toHaveLength(1);
});

test("every page of the settings opens", async () => {
  await openSettingsPages();
  await openScreen("Register");
});

test("every report opens", async () => {
  await openReports();
  await openScreen("Register");
});

test("the label printer is found among the network's printers, and a view comes out of it as dots", async () => {
  const [printer] = demo.labelPrinters;
  await openSettings("Label Printers");
  await tap("Add Label Printer");
  expect(await see(/^[\d.]+ - /)).toHaveLength(1);
  await tap("Test Print");
  // `toMatchObject` also compares the length of an array, so exactly one label must have come out.
  await until(() => expect(printer!.slips).toMatchObject([{ TEXT: "62 × 29 mm" }]));
  await tapBeside();
  await openScreen("Register");
});

test("a sale without a connection is still there after a restart, and is sent once", async () => {
  // The outage begins before the restart, so the app also has to start and unlock without the back
  // office. It lasts until `endOutage` is called.
  const endOutage = demo.faults.add({ kind: "unreachable", path: "*" });
  await putAside();
  switchOff();
  switchOn();
  await unlock();
  await tap("Espresso");
  await tap(/^Charge \$/);
  await tap("Confirm");
  await payCash();
  await see("CHANGE DUE");
  await tap("New Order");

  switchOff();
  // The connection returns while the app is off. The waiting order that shows up afterwards must
  // therefore come from what the tablet kept.
  endOutage();
  switchOn();
  await unlock();
  await tap(/tap to view \(1\)/);
  await tap("Process Orders");
  await tap("Yes");
  await see("Register Order: Done");
  await tap("Done");
  await tap("Back");
  // The first test's sale and this one. A third would mean that the kept order was sent twice.
  expect(sales()).toHaveLength(2);
});

test("every step of checkout opens, and the scanner", async () => {
  await tap("Espresso");
  await tap(/^Charge \$/);
  await tap("To Go");
  await run("updateCheckoutPatron", examplePatrons(5)[4]);
  const seen = ["TYPE", "PROCESSING", "RECEIPT", "OFFLINE_CONFIRM"]; // the sales above have come to them
  // Taken from the screen's own table, so a step added there is opened here without a change to
  // this test.
  const steps = Object.keys(require("@/checkout/CheckoutScreen").CHECKOUT_STEPS).filter((step) => !seen.includes(step));
  for (const step of steps) {
    await run("updateCheckoutStep", step);
    expect(state().checkout.step).toBe(step);
  }
  await run("updateCheckoutStep", "GIFT_CARD");
  await tap(/Scan/);
  await see("Scan Card");
  await tap("Back");
  await tap("Back");
  await tap("Cash");
  await tap("$20.00");
  await tap("New Order");
});

// The names are read from the app's table when the tests are collected, before `beforeAll` runs,
// so a new screen gets its test by being listed.
test.each(screens.map(({ name }) => name))("%s opens, and its first record", async (name) => {
  await openScreen(name);
  await openFirstRecord();
});

test("the quick kitchen screen opens", async () => {
  // The present settings are spread into both updates, so that only the one named here changes.
  await run("updateSettings", { ...state().shop.settings, QUICK_KDS_FORMAT: "1" });
  await run("updateDeviceSettings", { ...state().shop.deviceSettings, QUICK_KDS_NUM_TICKETS: "8" });
  await openScreen("Tickets");
  await tap(/^Complete /);
});

test("as a customer display it shows every screen of a sale", async () => {
  const { UNIQUE_ID: display, SECRET_ID: secret } = demo.office.displays!.get(1)!;
  await become({ display, secret });
  await see("Loading Display");
  await until(() => expect(demo.connectedSockets()).toBe(1));
  const items = [exampleLine()];
  // Tells the display one state. `checkout` lies over a payment of $5.14 by the fifth example
  // customer: with `{ patron: null }` the step and the amount stay and only the customer goes. The
  // cart serves as the ticket, too.
  const show = (state: string, checkout = {}, cart = { items }) => {
    const payment = { step: "PAYMENT", source: { AMOUNT: 514 }, patron: examplePatrons(5)[4], ...checkout };
    demo.tell("DISPLAY_STATE", { state, payload: { cart, ticket: cart, checkout: payment } });
  };

  const repeating = setInterval(show, 200, "cart", { patron: null }, { items: [] }); // until it is known who listens
  await see("Powered by Tavero");
  // A repeat still running would put the empty cart back over the screens that follow.
  clearInterval(repeating);
  expect(leavesByBackButton()).toBe(false);
  await tap("Sign up");
  for (const digit of "2062340199") await tap(digit);
  await tap("Next");
  await see("Enter your full name");
  await tap("Cancel");
  show("cart");
  await tap("Rewards Available");
  await see("Available Rewards");
  show("card", { stepParams: { errorTitle: "Card Declined", errorMessage: "" } });
  await see("Card Declined");
  show("signature");
  await tap("Confirm");
  show("tip");
  await tap("Custom");
  await see("Enter tip amount");
  show("loading");
  await see("$5.14");
  // Zero points are set here for the sentence that the last line waits for.
  const paid = { ticket: { ...exampleTicket(), POINTS_EARNED: 0 } };
  show("receipt", paid);
  await tap("Email");
  await see("Receipt for your Order");
  show("loading"); // the next sale is paid: the same one's receipt would let the customer go on typing
  show("receipt", paid);
  await tap("No Receipt");
  await see("No points earned for this order");
});

test("as a kiosk it takes a regular's order, with a reward, a card and a tip", async () => {
  await become({ kiosk: true });
  await tap("Start Order");
  await type(/We’ll text you/, "4155550162");
  await tap("Enter");
  await tap("Yes");
  await tap("Coffee", "tab");
  await tap(/^Latte/);
  await tap("More Quantity");
  await tap(/^Add to Cart/);
  await tap(/^View Cart/);
  await tap("Redeem Rewards");
  await tap(/Free Coffee/);
  await tap(/^Proceed to Checkout/);
  const reader = demo.reader(demo.office.devices!.list().at(-1)!);
  // The card is tapped only once the kiosk's payment has reached the reader.
  await until(() => expect(reader.action?.payment).toBeTruthy());
  reader.tap("overcapture");
  // With a count of 1 only the first sending of the order is hit, and "Try Again" gets through. It
  // is set before the tip is chosen, because the order goes out after that.
  demo.faults.add({ kind: "lose", method: "POST", path: "tickets", count: 1 });
  await tap(/^15%/);
  await tap("Try Again");
  await see("Order Confirmed, Priya!");
  await tap("Done");
  await see("Start Order");
  // Both attempts together may leave only one sale.
  expect(sales().filter(({ PLATFORM }) => PLATFORM === "KIOSK")).toHaveLength(1);
});
