/*
 * Works on tickets after their sale: finding, refunding, voiding, capturing, adding to and
 * delivering them. Each test puts sales into the demo office or rings them up, acts on them
 * through the Transactions screen, and then compares what is shown with the office's own record.
 * Faults that hold or lose replies are set just before the request they are meant for, to see that
 * money moves once even when the register can't tell what happened. One test adds a second
 * register as the kitchen, which has to follow without being reloaded.
 */
import type { Page } from "playwright-core";
import { exampleEmployees } from "@/records/examples";
import { exampleLine } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { seedHistory } from "../demo/seed/history";
import type { Demo } from "../demo/server";
import { byCard, byHeldCard, inCash, sell } from "../tests/pastSales";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { payCash, setLocation } from "./paySteps";
import { typeInto } from "./signIn";
import { dismissAlert, enter, givePin, newestDevice, openScreen, restart, see, tap } from "./steps";

const { manager, cook } = exampleEmployees;

const search = (page: Page, text: string) =>
  enter(page, "Search by customer name, last 4 digits of the card, ticket #, or $ amount", text);
/**
 * A name given as a string also matches part of a button's label, so the rest of the row's text
 * doesn't matter.
 */
const row = (page: Page, { TICKET_NUMBER, NAME }: TicketRecord) =>
  page.getByRole("button", { name: `#${TICKET_NUMBER} ${NAME}` }).first();
/**
 * Looks the ticket up anew by its ID, for checks after a change.
 */
const now = ({ office }: Demo, { ID }: TicketRecord) => office.tickets.get(ID)!;

test("a manager finds last week's sales behind a PIN, and gives money back once, whatever the line does", async () => {
  const { page, demo, errors, close } = await openApp();
  seedHistory(demo.office);
  // Tickets with a phone number, more than one line, no refund yet and a single payment. So
  // refunding one line leaves something over, and the whole total belongs to one tender.
  const paidBy = (type: string) =>
    demo.office.tickets.filter(
      ({ ITEMS, PHONE, PAYMENT_INTENT: { PAYMENTS, REFUNDS } }) =>
        ITEMS.length > 1 && PHONE && !REFUNDS?.length && PAYMENTS.length === 1 && PAYMENTS[0]!.TYPE === type,
    );
  // Two different cash sales, one for the refund of a line and one for the void, so neither
  // disturbs the other's sums.
  const [cash, voided] = paidBy("CASH") as [TicketRecord, TicketRecord];
  const card = paidBy("CARD_PRESENT")[0]!;
  const inDrawer = () => demo.office.drawers.list()[0]!.AMOUNT_EXPECTED!;
  const before = inDrawer();
  // The restart below comes after this, so that the page starts with both protections on.
  setLocation(demo, { PIN_PROTECT_TRANSACTIONS: "1", PIN_PROTECT_REFUNDS: "1" });
  await restart(page);

  await openScreen(page, "Transactions");
  await givePin(page, "Enter employee pin", cook.PIN);
  // Counted while the refusal is still on screen: no ticket may show behind it.
  expect(await page.getByText(/^#\d+ /).count()).toBe(0);
  await dismissAlert(page, "You do not have permission to view transactions.");
  await openScreen(page, "Transactions");
  await givePin(page, "Enter employee pin", manager.PIN);

  await tap(page, "Filter");
  // The cash sale isn't a kiosk order, so even its own number finds nothing until the search is
  // reset.
  await page.getByRole("checkbox", { name: "Kiosk Order" }).click();
  await tap(page, "Apply");
  await search(page, `${cash.TICKET_NUMBER}`);
  await see(page, "No Results");
  await tap(page, "Reset Search");

  // One line of a cash sale. Its reply is late, and the manager looks at another ticket meanwhile.
  await search(page, toDollars(cash.PAYMENT_INTENT.TOTAL));
  await row(page, cash).click();
  await tap(page, /^Refund$/);
  await givePin(page, "Enter employee pin", manager.PIN);
  await see(page, "Custom Refund");
  // No line is ticked yet, so the refund is refused before anything is sent.
  await tap(page, /^Refund$/);
  await see(page, "Please select the items to refund.");
  await page.getByRole("checkbox").first().click();
  await tap(page, /^Refund \$/);
  // Set before "Done" sends the refund, so the reply stays away while the other ticket is opened.
  const release = demo.faults.add({ kind: "hold", path: "tickets/*/refund" });
  await typeInto(page, "Refund Notes", () => "Too cold");
  await tap(page, "Done");
  await search(page, card.PAYMENT_INTENT.PAYMENTS[0]!.CARD!.LAST_FOUR);
  await row(page, card).click();
  release();
  const line = cash.ITEMS[0]!.TOTAL;
  await see(page, `${toDollars(line, true)} Cash Refund`);
  await tap(page, "Confirm");
  // The notice about the cash sale has come up over the card sale, which must not take that refund
  // for its own.
  await see(page, "No Refunds");
  expect(now(demo, cash).PAYMENT_INTENT.REFUNDS).toMatchObject([
    { EMPLOYEE_NAME: manager.FULL_NAME, NOTES: "Too cold" },
  ]);

  // An amount of a card sale: first too much, then while the line breaks.
  await tap(page, /^Refund$/);
  await givePin(page, "Enter employee pin", manager.PIN);
  await tap(page, "Custom Refund");
  // $999.99, more than the sale is worth.
  await enter(page, "Custom Refund Amount", "99999");
  await see(page, "Error Processing Refund");
  await tap(page, "Continue");
  // `skip` lets the first matching request through. Those after it are lost until `mend` is
  // called.
  const mend = demo.faults.add({ kind: "lose", path: "tickets/*", skip: 1 }); // the ticket is read before
  await enter(page, "Custom Refund Amount", "125");
  await see(page, "Refund Not Confirmed");
  mend();
  await tap(page, "Continue");
  await tap(page, /^Refund$/);
  await see(page, "Refunded ($1.25)");
  // The register couldn't confirm the $1.25, but the office holds it, and only once.
  expect(now(demo, card).PAYMENT_INTENT.REFUNDS).toHaveLength(1);

  await tap(page, "Send Receipt");
  // Six digits are too few. The full number below is sent to with the country's 1 in front:
  // 12065550199.
  await enter(page, "Phone", "206555");
  await see(page, "Please input a valid phone number.");
  await enter(page, "Phone", "2065550199");
  await until(() => demo.office.messages.find(({ TO }) => TO === "12065550199"));
  await page.getByRole("button", { name: "Print Receipt" }).dblclick();
  await page.getByRole("button", { name: "Printed" }).waitFor();
  await tap(page, "Print Make Ticket");
  const slips = () =>
    demo.printers.flatMap(({ slips }) => slips).filter(({ TEXT }) => TEXT.includes(card.ITEMS[0]!.NAME));
  // The receipt and the make ticket both name the item, which makes two. The exact count after the
  // wait would catch a second receipt from the double click.
  await until(() => slips().length >= 2);
  expect(slips()).toHaveLength(2);

  // A void whose reply is lost is followed by its refund all the same.
  await search(page, `#${voided.TICKET_NUMBER}`);
  await row(page, voided).click();
  await tap(page, "Void Ticket");
  await givePin(page, "Enter employee pin", manager.PIN);
  // The office voids the ticket, but the register doesn't hear of it and still has to go on to the
  // refund.
  demo.faults.add({ kind: "lose", path: "tickets/*/void" });
  await page.getByRole("dialog").getByRole("button", { name: "Void Ticket" }).dblclick();
  await tap(page, "Confirm");
  await see(page, "Voided");
  await see(page, `Refunded ${toDollars(voided.PAYMENT_INTENT.TOTAL, true)}`);
  // Only cash leaves the drawer: the refunded line and the voided sale. The $1.25 went back to a
  // card and isn't subtracted.
  expect(inDrawer()).toBe(before - line - voided.PAYMENT_INTENT.TOTAL);
  expect(errors).toEqual([]);
  await close();
});

test("a void that a restart cuts short says what is owed, and that can be given back", async () => {
  const { page, demo, errors, close } = await openApp();
  // A sale whose card is only held, made on this page's register. It is then opened again and
  // given a line without a payment.
  const tab = await sell(demo, [byHeldCard], { DEVICE_ID: newestDevice(demo).ID });
  await demo.ask("POST", `tickets/${tab.UNIQUE_ID}/open`, {});
  await demo.ask("POST", `tickets/${tab.ID}/items`, { ITEMS: [exampleLine()] }); // nobody has paid for this one
  const open = async () => {
    await openScreen(page, "Transactions");
    await row(page, tab).click();
  };
  await open();
  await tap(page, "Void Ticket");
  const release = demo.faults.add({ kind: "hold", path: "tickets/*/void" });
  await page.getByRole("dialog").getByRole("button", { name: "Void Ticket" }).click();
  // The void is on record while its reply is held, so the restart comes between the void and the
  // refund that would follow.
  await until(() => now(demo, tab).DATE_VOIDED);
  await restart(page);
  release();
  await open();
  // $8.66 is what the held card owes back. The line added later was never paid, so it isn't part
  // of it.
  await see(page, "Voided, $8.66 not refunded");
  // A voided ticket must not offer to capture the held payment any more, only to cancel it.
  await page.getByText("Add Tip & Capture Payment").waitFor({ state: "detached" });
  await tap(page, "Cancel Payment");
  await tap(page, "Yes");
  await see(page, "Refunded $8.66");
  expect(errors).toEqual([]);
  await close();
});

test("a tab is tipped afterwards; tickets are added to, ordered again and paid off, and the kitchen follows", async () => {
  const { page, demo, errors, close } = await openApp();
  const kitchen = await openApp({ demo });
  await openScreen(kitchen.page, "Tickets");
  // The kitchen was opened last and is the newest device, so the one before it is this page's
  // register.
  const register = demo.office.devices.list().at(-2)!;
  const ringUp = async (product: string) => {
    await page.getByText(product, { exact: true }).first().click();
    await tap(page, /^Add \$/);
  };
  const pay = async () => {
    await payCash(page);
    await tap(page, "New Order");
  };
  // Looks inside the dialog with that question, since two of them can follow one another with the
  // same "Yes".
  const answerYes = (question: string) =>
    page.getByRole("dialog", { name: question }).getByRole("button", { name: "Yes" }).click();

  await ringUp("Latte");
  await tap(page, "Charge $5.14");
  await tap(page, /^Tab$/);
  await tap(page, /^Card/);
  // A card can only be tapped once the reader has been given the payment.
  await until(() => demo.reader(register).action?.type === "process_payment_intent");
  demo.reader(register).tap("overcapture");
  await tap(page, "New Order");
  await tap(kitchen.page, "Start Ticket");
  await tap(kitchen.page, "Close Ticket");
  await see(kitchen.page, "In-Progress tickets (0)");
  await openScreen(kitchen.page, "Transactions");
  // The held payment shows on the kitchen's register too, and has to vanish there once it is
  // captured here.
  await see(kitchen.page, "Uncaptured Tickets (1)");
  await openScreen(page, "Transactions");
  await tap(page, "Uncaptured Tickets (1)");
  await tap(page, /Today/);
  await tap(page, "Add Tip & Capture Payment");
  // $1.50 on top of $5.14 makes the $6.64 seen below.
  await enter(page, "Tip Amount", "150");
  await see(page, "All payments have been captured.");
  await kitchen.page.getByText("Uncaptured Tickets").waitFor({ state: "detached" });
  await openScreen(kitchen.page, "Tickets");
  await tap(page, "Back");

  const tab = demo.office.tickets.list()[0]!;
  await row(page, tab).click();
  await see(page, "$6.64");
  await tap(page, "Add Items");
  await ringUp("Drip Coffee");
  // Only the added coffee is charged, since the latte has been paid.
  await tap(page, "Charge $3.25");
  await pay();
  // Unchecked, so the closed ticket is back in the kitchen with the new item still to be made.
  await kitchen.page.getByRole("checkbox", { name: "Drip Coffee", checked: false }).waitFor();
  // The first payment includes the tip. The addition is a second payment on the same ticket.
  expect(now(demo, tab).PAYMENT_INTENT.PAYMENTS.map(({ AMOUNT }) => AMOUNT)).toEqual([664, 325]);

  // Out of a sheet, and over a cart that holds something else.
  await ringUp("Latte");
  await openScreen(page, "Tickets");
  await tap(page, `#${tab.TICKET_NUMBER}`);
  await tap(page, "Re-order");
  await answerYes("Discard New Order?");
  await answerYes("Order Ticket Again");
  // $5.14 and $3.25: both items are ordered again, but not the tip.
  await page.getByRole("button", { name: "Charge $8.39" }).waitFor();
  await tap(page, "Save & Send");
  await see(kitchen.page, "Received Tickets (1)");

  // No payments are given, so this ticket is still owed in full.
  const open = await sell(demo, [], { NAME: "Ben" });
  await ringUp("Latte");
  await openScreen(page, "Transactions");
  await row(page, open).click();
  await tap(page, /^Pay off$/);
  await answerYes("Discard New Order?");
  await pay();
  // The ticket itself is settled, with its two lines, and no new one takes its place.
  expect(now(demo, open)).toMatchObject({ ITEMS: { length: 2 }, STATUS: "PROCESSED" });
  expect([...errors, ...kitchen.errors]).toEqual([]);
  await kitchen.close();
  await close();
});

test("a ticket becomes a delivery, and is taken to the customer's door", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 768 } });
  const ticket = await sell(demo, [inCash, byCard], { DEVICE_ID: newestDevice(demo).ID });
  await openScreen(page, "Transactions");
  await row(page, ticket).click();
  await tap(page, "Edit Ticket");
  await page.getByRole("radio", { name: "Delivery" }).click();
  // Typing part of an address isn't enough: saving is refused until one of the suggestions is
  // picked.
  await page.getByLabel("Address", { exact: true }).fill("124 Map");
  await tap(page, "Save");
  await see(page, "Please enter and select an address");
  await tap(page, /124 Maple Avenue/);
  await page.getByLabel("Delivery address").waitFor();
  const elsewhere = { NAME: "Ada Lovelace", PHONE: "14155550111" }; // on another register, and this one isn't told
  await demo.ask("PATCH", `tickets/${ticket.ID}`, elsewhere);
  // The register saves with the old name and phone on its screen. Only the delivery may change,
  // and the values set elsewhere must stay.
  await tap(page, "Save");
  await see(page, "Alder Bay, WA 98399");
  expect(now(demo, ticket)).toMatchObject(elsewhere);

  await tap(page, "Show the order tracker");
  // In the order of a delivery, from the kitchen to the door. Each button shows once the step
  // before it is confirmed.
  for (const step of ["Start Ticket", "Complete Ticket", "Mark on Way", "Mark Arrived", "Complete Delivery"]) {
    await tap(page, step);
    await tap(page, "Yes");
  }
  // The last step has to carry a time of day, which shows that the tracker took note of the
  // arrival.
  await page
    .getByRole("listitem")
    .filter({ hasText: /Order is in your hands\d+:\d\d/ })
    .waitFor();
  expect(now(demo, ticket).DELIVERY?.DATE_DELIVERED).toEqual(expect.any(Number));
  expect(errors).toEqual([]);
  await close();
});
