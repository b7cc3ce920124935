import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { testCards } from "../demo/counter/keyedCards";
import { newcomers } from "../demo/seed/customers";
import { seedSavedOrders } from "../demo/seed/savedOrders";
import { startDemo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { allClosed, choose, chooseOrder, field, newestDevice, press, see, tap } from "./steps";

const { june } = newcomers;

test("a regular's order holds a card and a tip, grows at a second register, and is paid there with that card", async () => {
  const { page, demo, errors, close } = await openApp();
  const past = { ACCOUNT_ID: june.ACCOUNT_ID, ITEMS: [exampleLine(exampleProducts.mocha)], DATE_COMPLETED: Date.now() };
  demo.office.tickets.put(examplePaidTicket(past));
  const reader = demo.reader(newestDevice(demo));
  const order = () => demo.office.tickets.find(({ NAME }) => NAME === june.FULL_NAME)!;

  await press(page, "New Ticket");
  await field(page, "Phone").fill("4155550161");
  await page.keyboard.press("Tab");
  await see(page, june.NOTES);
  await tap(page, /^Mocha/);
  await tap(page, /^Add \$/);
  await press(page, "Pre-authorize card");
  await press(page, "Connect");
  await until(() => reader.action?.type === "process_setup_intent");
  reader.tap();
  await see(page, "Card Pre-Authorized");
  await page.keyboard.press("Escape");
  await see(page, "Remove Pre-Authorization");
  await field(page, "Pre Authorized Tip").fill("200");
  await press(page, "Create");
  await allClosed(page);
  await press(page, "Save");

  const second = await openApp({ demo });
  await chooseOrder(second.page, /June Abara/);
  await second.page.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await tap(second.page, /^Charge/);
  await see(second.page, "A pre-authorized tip of $2.00 was found and we're applying it to the order.");
  await press(second.page, "Confirm");
  await until(() => order().PAYMENT_INTENT.DATE_PAYED);
  const names = order().ITEMS.map(({ NAME }) => NAME);
  expect(names.sort()).toEqual(["Espresso", "Mocha", "Pre-Authorized Tip"]);
  expect(order().PAYMENT_INTENT.PAYMENTS).toMatchObject([
    { AMOUNT: order().PAYMENT_INTENT.TOTAL, CARD: { LAST_FOUR: "1117" } },
  ]);
  expect([...errors, ...second.errors]).toEqual([]);
  await second.close();
  await close();
});

test("a delivery with a keyed card is found again as it was left", async () => {
  const { page, demo, errors, close } = await openApp();
  const pickFarAway = async (answer: string) => {
    await field(page, "Address").fill("17 Lighthouse");
    await tap(page, /^17 Lighthouse Road/);
    await see(page, "Outside Delivery Zone");
    await press(page, answer);
  };
  const keyIn = async (number: string) => {
    await field(page, "Enter Card").fill(number);
    await field(page, "Card Expiration").fill("1245");
    await field(page, "Card CVC").fill("123");
    await press(page, "Add");
  };
  await press(page, "New Ticket");
  await press(page, "Create");
  await see(page, "Order name is required");
  await page.getByRole("radio", { name: "Delivery" }).click();
  await field(page, "Email").fill("June.Abara@example.com");
  await page.keyboard.press("Tab");
  await see(page, "Would you like to auto fill June Abara's delivery with the address 212 Harbor Lane");
  await press(page, "Yes");
  await until(async () => (await field(page, "Unit/Apt").inputValue()) === "Apt 4");
  await pickFarAway("No");
  await press(page, "Create");
  await see(page, "Please enter and select an address");
  await pickFarAway("Yes");
  await page.getByRole("switch", { name: "Pay w/ Cash at Door" }).click();
  await field(page, "Delivery Notes").fill("Ring twice");
  await tap(page, /^Order Time/);
  await press(page, "Confirm");
  await press(page, "Manual Card Pre-authorize");
  await keyIn(testCards.declined.number);
  await see(page, "Your card was declined.");
  await press(page, "Continue");
  await keyIn(testCards.good.number);
  await see(page, "Remove Pre-Authorization");
  expect(demo.office.tickets.list()).toEqual([]);
  await press(page, "Create");
  await allClosed(page);

  const [made] = demo.office.tickets.list();
  expect(made).toMatchObject({
    EMAIL: june.EMAIL,
    DATE_SCHEDULED: expect.any(Number),
    DELIVERY: { PAY_AT_DOOR: 1, ADDRESS: { LINE_ONE: "17 Lighthouse Road", CITY: "Gull Point", NOTES: "Ring twice" } },
    PAYMENT_INTENT: { PRE_AUTHORIZATION_ID: expect.stringMatching(/^pm_/) },
  });
  await press(page, "Edit order");
  await field(page, "Notes").fill("No onions");
  await press(page, "Save");
  await allClosed(page);
  expect(demo.office.tickets.list()).toEqual([{ ...made, NOTES: "No onions" }]);
  expect(errors).toEqual([]);
  await close();
});

test("orders are merged, split and seated while a second register follows", async () => {
  const demo = await startDemo();
  seedSavedOrders(demo.office);
  const [{ page, errors, close }, second] = [await openApp({ demo }), await openApp({ demo })];
  const rows = (name: string) => second.page.getByRole("dialog").getByRole("button", { name }).count();
  const parts = () => demo.office.tickets.filter(({ NAME }) => NAME === "Book Club");
  const total = () => demo.office.tickets.list().reduce((sum, { PAYMENT_INTENT }) => sum + PAYMENT_INTENT.TOTAL, 0);
  const before = total();

  await press(second.page, "Saved tickets");
  await second.page.getByRole("tab", { name: "Past" }).click();
  await see(second.page, /Harbor Office/);
  await press(second.page, "Filter");
  await choose(second.page, "Click to select", "Bar Register");
  await until(async () => (await second.page.getByText(/Harbor Office/).count()) === 0);
  await choose(second.page, "Click to select", "All Devices");
  await press(second.page, "Done");
  await second.page.getByRole("tab", { name: "ASAP" }).click();
  await see(second.page, /Theo/);

  await chooseOrder(page, /Theo/);
  await page.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await press(page, "Edit order");
  await press(page, "Merge Ticket");
  await tap(page, /Book Club/);
  const release = demo.faults.add({ kind: "hold", path: "tickets/*/merge" });
  await press(page, "Merge Ticket");
  await until(async () => (await rows("Theo")) === 0); // the events come before the reply
  release();
  await allClosed(page);
  await page.getByRole("heading", { name: "Book Club" }).waitFor();
  expect(parts()[0]!.ITEMS).toHaveLength(9);
  const whole = total();
  expect(whole).toBeGreaterThan(before);

  await press(page, "Edit order");
  await press(page, "Split Ticket");
  for (const [card, line] of [
    ["Ticket 2", "Latte"],
    ["Ticket 3", "Espresso"],
  ]) {
    await press(page, "plus");
    await page.getByRole("group", { name: card }).getByRole("checkbox", { name: line, exact: true }).click();
  }
  demo.faults.add({ kind: "lose", path: "tickets/*/split", count: 1 });
  await press(page, "Split");
  await allClosed(page);
  await until(async () => (await rows("Book Club")) === 3);
  expect([parts().map(({ ITEMS }) => ITEMS.length), total()]).toEqual([[7, 1, 1], whole]);

  await chooseOrder(page, /Priya/);
  await page.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await press(page, "Edit order");
  await press(page, "Assign to Table");
  await choose(page, "Click to select", "Bench");
  await press(page, "Submit");
  await allClosed(page);
  await see(page, "Start by adding items to order");
  const seated = demo.office.tickets.get(demo.office.checks.list().at(-1)!.TICKET_ID);
  expect(seated).toMatchObject({ NAME: "Priya Nair", ITEMS: [{}, {}, { NAME: "Espresso" }] });

  // A new order starts without the lines of the one that was in the cart.
  await chooseOrder(page, /Book Club/);
  await page.getByRole("button", { name: "Espresso", exact: true }).first().click();
  await press(page, "Saved tickets");
  await press(page, "+ New Order");
  await field(page, "Order Name").fill("Next");
  await press(page, "Create");
  await see(second.page, /Next/);
  expect(demo.office.tickets.find(({ NAME }) => NAME === "Next")!.ITEMS).toEqual([]);
  expect([...errors, ...second.errors]).toEqual([]);
  await Promise.all([close(), second.close()]);
  await demo.close();
});
