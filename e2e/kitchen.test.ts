/*
 * Follows paid orders across the ticket screens. In the first test a kitchen and a register share
 * one demo: a step is taken on the kitchen's screen and awaited on both, so it has to travel
 * through the back office. In the second, one screen holds sixty orders while the test plays the
 * other registers, by changing records and announcing the change. The waits between steps keep the
 * order, as a swipe or a press needs the card where the step before left it.
 */
import type { Page } from "playwright-core";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Demo } from "../demo/server";
import { openApp } from "./harness";
import { sell } from "./paySteps";
import { newestDevice, openScreen, placeOf, settle } from "./steps";

process.env.PLAIN = "1"; // the back office sends no more than it has to

const { latte, croissant } = exampleProducts;
/**
 * The name may be part of a longer one, and the first match is taken, so with several tickets this
 * presses the topmost.
 */
const tap = (page: Page, name: string) => page.getByRole("button", { name }).first().click();
const see = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor();

/** A paid order for Ada, from another register. */
const sellToAda = (demo: Demo) => sell(demo, newestDevice(demo), [exampleLine(latte), exampleLine(croissant)]);

/** Drags the card with this line to the right, off its name. */
async function swipe(page: Page, line: string) {
  // The checkbox of the line gives the place to start from, as the card has no name of its own to
  // be found by.
  const { x, y } = await placeOf(page.getByRole("checkbox", { name: line }));
  await page.mouse.move(x + 40, y + 20);
  await page.mouse.down();
  // Goes 300 pixels to the right and only 2 down, in five moves, so the page sees a drag on its
  // way and not a single jump.
  await page.mouse.move(x + 340, y + 22, { steps: 5 });
  await page.mouse.up();
}

test("an order is made in the kitchen, and every other screen follows", async () => {
  const register = await openApp();
  const kitchen = await openApp({ demo: register.demo, viewport: { width: 1024, height: 768 } });
  const { page } = kitchen;
  const everybodySees = (text: string) => Promise.all([see(page, text), see(register.page, text)]);
  await Promise.all([openScreen(page, "Tickets"), openScreen(register.page, "Tickets")]);
  await see(page, "New orders appear here.");

  await sellToAda(register.demo);
  await everybodySees("Received Tickets (1)");
  // With the ticket requests failing, the first swipe must come to nothing: the card slides away,
  // shows "Start Ticket" beneath and returns. Only the second swipe, after the outage, may start
  // the ticket.
  const outage = register.demo.faults.add({ kind: "unreachable", path: "tickets/*" });
  await swipe(page, "Latte");
  await see(page, "Start Ticket");
  await page.getByText("Start Ticket", { exact: true }).waitFor({ state: "detached" }); // the card is in sight again
  outage();
  await swipe(page, "Latte");
  await everybodySees("In-Progress tickets (1)");
  await tap(page, "Reset Ticket");
  await everybodySees("Received Tickets (1)");

  await tap(page, "Start Ticket");
  await page.getByRole("checkbox", { name: "Latte" }).click();
  // The cook ticks the line in the kitchen and the tick has to show on the register, which nobody
  // has touched.
  await register.page.getByRole("checkbox", { name: "Latte", checked: true }).waitFor();
  await tap(page, "Close Ticket");
  await everybodySees("In-Progress tickets (0)");

  // A closed ticket can be brought back. It then counts as in progress again on both screens and
  // leaves the list of completed ones empty.
  await tap(page, "Recently Completed");
  await tap(page, "Reset Ticket");
  await tap(page, "Yes");
  await see(page, "Nothing has been completed lately.");
  await everybodySees("In-Progress tickets (1)");
  expect([...register.errors, ...kitchen.errors]).toEqual([]);
  await kitchen.close();
  await register.close();
});

test("what a cook looks at stays in its place while others work on the tickets above", async () => {
  const { page, demo, errors, close } = await openApp();
  // A second lies between one order and the next: Order 0 was sent 60 seconds ago and Order 59 one
  // second ago.
  const tickets = Array.from({ length: 60 }, (_, index) =>
    examplePaidTicket({ NAME: `Order ${index}.`, DATE_SENT: Date.now() - (60 - index) * 1000 }),
  );
  // The record is stored first and then announced, as a screen that hears of a ticket may ask for
  // it at once.
  for (const ticket of tickets) demo.tell("TICKET_CREATE", demo.office.tickets.put(ticket));
  await openScreen(page, "Tickets");
  await see(page, "Received Tickets (60)");
  // The wheel scrolls what lies under the mouse, so the mouse has to be over the list first.
  await page.mouse.move(300, 400);
  const order = page.getByText("Order 30.");
  // Scrolls on until the order can be seen. Each turn lets the page settle, because isVisible
  // answers at once and does not wait for rows still to be drawn.
  while (!(await order.isVisible())) {
    await page.mouse.wheel(0, 400);
    await settle(page);
  }
  await order.scrollIntoViewIfNeeded();
  const place = await placeOf(order);
  // Orders 0 to 9 are the oldest and stand above Order 30. Starting them takes ten cards out of
  // the list over it, which would pull it upwards if the scroll position were not made up for it.
  for (const ticket of tickets.slice(0, 10)) {
    const ITEMS = ticket.ITEMS.map((line) => ({ ...line, DATE_STARTED: Date.now() }));
    demo.office.tickets.put({ ...ticket, ITEMS });
    demo.tell("LINE_ITEMS_STARTED", { TICKET: ticket.UNIQUE_ID, ITEMS: ITEMS.map(({ ID }) => ID) });
  }
  await see(page, "In-Progress tickets (10)");
  expect(await placeOf(order)).toEqual(place);
  expect(errors).toEqual([]);
  await close();
});
