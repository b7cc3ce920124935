/*
 * Times the quick kitchen screen and the list of past tickets, each in a browser and with a back
 * office of its own. For each, a fill function writes the tickets before the page loads, and a
 * measure function works out from the same constants which text to wait for. In the second half,
 * replies are held back and released one by one, so that the wait for a page of tickets starts at
 * a known moment.
 */
import { exampleLocation } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { seedHistory } from "../demo/seed/history";
import type { Demo } from "../demo/server";
import { choose, openScreen, tap } from "../e2e/steps";
import { until } from "../tests/until";
import { type Bench, median, onTablet, shows, slowDown, timeNews, timeTap } from "./measure";

const OPEN = 300;
const PAST = 2000;
const LINES = 40;

/** The quick kitchen screen with its hands full, and a long way down among the past tickets. */
export default async () => [
  ...(await onTablet(({ demo }) => fillKitchen(demo), measureKitchen)),
  ...(await onTablet(({ demo }) => fillPast(demo), measurePast)),
];

/**
 * Stays within the first 70 products: three lines from 69 on are products 69, 0 and 1.
 */
const linesOf = (count: number, from: number) =>
  Array.from({ length: count }, (_, at) => exampleLine(exampleMenu.products[(from + at) % 70]!));

function fillKitchen({ office }: Demo) {
  office.db.change(() => {
    // The other settings are carried over, since the whole record is put back.
    const { ID, SETTINGS } = office.settings.get(exampleLocation.ID)!;
    office.settings.put({ ID, SETTINGS: { ...SETTINGS, QUICK_KDS_FORMAT: "1" } });
    for (let at = 0; at < OPEN; at++) {
      const DATE_SENT = Date.now() - (OPEN - at) * 5000;
      office.tickets.put(examplePaidTicket({ NAME: `Order ${at}`, DATE_SENT, ITEMS: linesOf(1 + (at % 5), at * 7) }));
    }
  });
}

async function measureKitchen({ page, demo }: Bench) {
  await openScreen(page, "Tickets");
  await page.getByRole("button", { name: "Number of Tickets" }).click();
  await choose(page, "Select Number of Tickets", "8");
  await tap(page, "Back");
  await page.getByText("Order 0").waitFor();
  await page.mouse.move(0, 0);
  await page.waitForTimeout(2000);
  await slowDown(page);

  const tickets = demo.office.tickets.list();
  // Comes before the new orders, which would raise the count that it waits for: round 0 expects
  // 299 of the 300, round 8 expects 291.
  const done = await median((round) => {
    const { UNIQUE_ID, ITEMS } = tickets[round]!;
    const event = { TICKET: UNIQUE_ID, ITEMS: ITEMS.map(({ ID }) => ID) };
    return timeNews(page, () => demo.tell("LINE_ITEMS_COMPLETED", event), shows(`Received (${OPEN - 1 - round})`));
  });
  const order = await median((round) => {
    const ticket = examplePaidTicket({ NAME: `Late ${round}`, DATE_SENT: 1000 - round }); // comes first
    return timeNews(page, () => demo.tell("TICKET_CREATE", ticket), shows(`#${ticket.TICKET_NUMBER} Late ${round}`));
  });
  return [
    { what: `quick screen: new order until it shows, ${OPEN} open`, measured: order, goal: 100, unit: "ms" },
    { what: "quick screen: completed order until the others have moved up", measured: done, goal: 100, unit: "ms" },
  ];
}

/**
 * The held requests are worked out from this, so it has to match the number of tickets that the
 * app loads at a time.
 */
const PAGE = 25;
const ROUNDS = 5;
/** So many tickets come before the long ones. */
const REACHED = PAST + ROUNDS * PAGE;

/**
 * Positions in the past list, here and in `measurePast`, are indexes into this order.
 */
const newestFirst = ({ office }: Demo) => office.tickets.list().sort((a, b) => b.ID - a.ID);

function fillPast(demo: Demo) {
  seedHistory(demo.office, 38);
  // Positions 2120 to 2124 get 40 lines each. They keep their ID, so they stay in their places,
  // where `measurePast` taps them later.
  for (const { ID, NAME, TICKET_NUMBER, DATE_SENT, DATE_COMPLETED } of newestFirst(demo).slice(
    REACHED - ROUNDS,
    REACHED,
  )) {
    const ITEMS = linesOf(LINES, ID);
    demo.office.tickets.put(examplePaidTicket({ ID, NAME, TICKET_NUMBER, DATE_SENT, DATE_COMPLETED, ITEMS }));
  }
}

async function measurePast({ page, demo }: Bench) {
  const tickets = newestFirst(demo);
  const title = (at: number) => `#${tickets[at]!.TICKET_NUMBER} ${tickets[at]!.NAME}`;
  /** Holds back the page that begins with this ticket. */
  const hold = (at: number) => demo.faults.add({ kind: "hold", path: `tickets/filter/${tickets[at - 1]!.ID}` });
  // Set before any scrolling, so that no request slips through. There is one more than there are
  // rounds: the page from position 2125 on stays held, and the list doesn't grow while tickets are
  // tapped.
  const releases = Array.from({ length: ROUNDS + 1 }, (_, round) => hold(PAST + round * PAGE));
  const scrollTo = (at: number) =>
    until(async () => {
      // The wheel acts on what lies under the mouse, hence the hover over the first ticket before
      // the first scroll.
      await page.mouse.wheel(0, 5000);
      return page.evaluate(shows(title(at)));
    }, 120_000);
  await openScreen(page, "Transactions");
  await page.getByText(title(0)).hover();
  // Position 1999 is the last one before the first held page. Getting there is not measured, so it
  // happens at full speed.
  await scrollTo(PAST - 1);
  await slowDown(page);

  const next = await median(async (round) => {
    // Gives the app time to ask for the next page, so that its request is already being held when
    // the clock starts.
    await page.waitForTimeout(1000);
    const time = await timeNews(page, releases[round]!, shows(title(PAST + round * PAGE)));
    // Goes to the end of the page just released, which has the app ask for the next: round 0
    // releases from 2000 on and scrolls to 2024.
    await scrollTo(PAST + (round + 1) * PAGE - 1);
    return time;
  }, ROUNDS);
  await page.waitForTimeout(1000);
  const open = await median((round) => {
    // From 2124 down to 2120: a different long ticket each time, so none is opened twice.
    const at = REACHED - 1 - round;
    return timeTap(page, page.getByText(title(at)).first(), shows(String(tickets[at]!.ID)));
  }, ROUNDS);
  return [
    { what: `next page of past tickets after its reply, ${PAST} loaded`, measured: next, goal: 300, unit: "ms" },
    { what: `tap on a ticket of ${LINES} lines until it shows`, measured: open, goal: 300, unit: "ms" },
  ];
}
