/*
 * Fills a demo back office with tickets, opens the kitchen's screen in a throttled browser and
 * times a new order, a started order and the periodic redraw there. The tickets and the redraw
 * hook have to be in place before the page loads, and throttling begins once the screen has
 * settled. For each order `time` plants a watcher in the page, has the office tell its news and
 * waits for the text to be painted; `repeat` reduces the samples to their median.
 */
import { chromium, type Page } from "playwright-core";
import { buildSite } from "../demo/build";
import { type Demo, startDemo } from "../demo/server";
import { findBrowser } from "../e2e/browser";
import { signIn } from "../e2e/signIn";
import { exampleLine, exampleMenu, examplePaidTicket } from "../src/records/examples";
import type { Figure } from "./run";

const TICKETS = 300;
/**
 * Each round starts another waiting ticket, so this has to stay within half of `TICKETS`.
 */
const ROUNDS = 15;
/** As slow as an older tablet. */
const SLOWER = 4;

/** How soon a kitchen with its hands full sees what happens. */
export async function benchKitchen(): Promise<Figure[]> {
  await buildSite();
  const demo = await startDemo();
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ["--disable-gpu"] });
  try {
    giveTickets(demo);
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    // Runs ahead of the page's own scripts, so that the app already gets the wrapped
    // `setInterval`.
    await page.addInitScript(catchRedraw);
    await page.goto(demo.url);
    await signIn(page, demo);
    await page.getByRole("button", { name: "Menu" }).first().click();
    await page.getByRole("button", { name: "Tickets", exact: true }).click();
    await page.getByText(`Received Tickets (${TICKETS / 2})`).waitFor();
    await page.mouse.move(0, 0); // a kitchen has no mouse that hovers over its tickets
    await page.waitForTimeout(2000);
    const session = await page.context().newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });

    // The rounds that start orders count on the first 15 being unstarted, as `giveTickets` puts
    // those in first.
    const tickets = demo.office.tickets.list();
    const order = await repeat((round) => {
      const ticket = examplePaidTicket({ NAME: `Late ${round}`, DATE_SENT: 1000 - round }); // comes first
      return time(page, `#${ticket.TICKET_NUMBER} Late ${round}`, () => demo.tell("TICKET_CREATE", ticket));
    });
    // The heading counts on from 150 started tickets: round 0 waits for 151, round 14 for 165. The
    // late orders above must not have landed in that column.
    const start = await repeat((round) => {
      const { UNIQUE_ID, ITEMS } = tickets[round]!;
      const event = { TICKET: UNIQUE_ID, ITEMS: ITEMS.map(({ ID }) => ID) };
      const shown = `In-Progress tickets (${TICKETS / 2 + 1 + round})`;
      return time(page, shown, () => demo.tell("LINE_ITEMS_STARTED", event));
    });
    const redraw = await repeat(() => page.evaluate<number>("timeRedraw()"));
    return [
      { what: `new order until it shows, ${TICKETS} in the kitchen`, measured: order, goal: 100, unit: "ms" },
      { what: "started order until it is in the other column", measured: start, goal: 100, unit: "ms" },
      { what: "the kitchen's redraw every 15 s", measured: redraw, goal: 100, unit: "ms" },
    ];
  } finally {
    await browser.close();
    await demo.close();
  }
}

/** Half of them are in the making. */
function giveTickets({ office }: Demo) {
  const { products } = exampleMenu;
  office.db.change(() => {
    for (let index = 0; index < TICKETS; index++) {
      // Ticket 0 was sent 1,500 s ago and ticket 299 just 5 s ago, so the older half is the one
      // still waiting.
      const DATE_SENT = Date.now() - (TICKETS - index) * 5000;
      const DATE_STARTED = index < TICKETS / 2 ? null : DATE_SENT + 60_000;
      // One to five lines: ticket 3 gets four, from product 21 on, wrapping round at the menu's
      // end.
      const ITEMS = Array.from({ length: 1 + (index % 5) }, (_, line) => ({
        ...exampleLine(products[(index * 7 + line) % products.length]!),
        DATE_STARTED,
      }));
      office.tickets.put(examplePaidTicket({ NAME: `Order ${index}`, DATE_SENT, DATE_STARTED, ITEMS }));
    }
  });
}

/** The median. */
async function repeat(measure: (round: number) => Promise<number>): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) times.push(await measure(round));
  // Index 7 of 15 sorted times leaves seven on either side. Without the comparator they would be
  // sorted as text.
  return times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)]!;
}

/** From the back office's news until the text has been painted. */
async function time(page: Page, text: string, tell: () => void): Promise<number> {
  // The watcher has to be there before the news. The text must not be on the page yet, or it would
  // resolve at once.
  await page.evaluate(`{
    const isShown = () => [...document.querySelectorAll("[dir=auto]")].some((one) => one.textContent === ${JSON.stringify(text)});
    globalThis.result = new Promise((resolve) => {
      const look = () => isShown() ? setTimeout(() => resolve(Date.now())) : requestAnimationFrame(look);
      look();
    });
    void 0; // or this would wait for it
  }`);
  // Both ends use `Date.now()`, since `performance.now()` counts from a different start in Node
  // and in the page.
  const told = Date.now();
  tell();
  const shown = await page.evaluate<number>("result");
  await page.waitForTimeout(200);
  return shown - told;
}

/** Nobody waits a quarter of an hour for it: the page's own timer runs when the bench says so. */
const catchRedraw = `{
  const { setInterval } = window;
  let redraw;
  window.setInterval = (work, pause, ...rest) => {
    if (pause === 15000) redraw = work;
    return setInterval(work, pause, ...rest);
  };
  window.timeRedraw = () => new Promise((resolve) => requestAnimationFrame(() => {
    const start = performance.now();
    redraw();
    requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
  }));
}`;
