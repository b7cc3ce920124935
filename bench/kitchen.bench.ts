/*
 * Measures a kitchen with 300 tickets on a slowed processor: how soon a new order shows, how soon
 * a started one changes columns, and how long the regular redraw takes. The tickets are put into
 * the demo's office first, and the events are then told to the tablet one by one. The bare list is
 * measured last, as it replaces the app in the page.
 */
import { exampleMenu } from "@/records/examples/menu";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Demo } from "../demo/server";
import { openScreen } from "../e2e/steps";
import { measureBare, ROUNDS } from "./bare";
import { type Bench, catchRedraw, median, onTablet, shows, slowDown, timeNews } from "./measure";

const TICKETS = 300;

/** How soon a kitchen with its hands full sees what happens. */
export default () =>
  onTablet(({ page, demo }) => {
    giveTickets(demo);
    // An init script runs before the page's own scripts, so it is there when the app sets up its
    // redraw. `timeRedraw()` is called on the page further down.
    return page.addInitScript(catchRedraw(15_000));
  }, measure);

async function measure({ page, demo }: Bench) {
  await openScreen(page, "Tickets");
  await page.getByText(`Received Tickets (${TICKETS / 2})`).waitFor();
  await page.mouse.move(0, 0); // a kitchen has no mouse that hovers over its tickets
  await page.waitForTimeout(2000);
  await slowDown(page);

  // Read before the late orders are told, so that the rounds below start tickets from the prepared
  // ones.
  const tickets = demo.office.tickets.list();
  const order = await median((round) => {
    // Each late order is dated a millisecond before the last one, and long before all the others,
    // so it goes to the top, where it is in view.
    const ticket = examplePaidTicket({ NAME: `Late ${round}`, DATE_SENT: 1000 - round }); // comes first
    return timeNews(page, () => demo.tell("TICKET_CREATE", ticket), shows(`#${ticket.TICKET_NUMBER} Late ${round}`));
  }, ROUNDS);
  const start = await median((round) => {
    const { UNIQUE_ID, ITEMS } = tickets[round]!;
    const event = { TICKET: UNIQUE_ID, ITEMS: ITEMS.map(({ ID }) => ID) };
    // Each round starts one more ticket and none goes back, so the count grows: 150 are in
    // progress at first, round 0 waits for 151 and round 1 for 152.
    const shown = `In-Progress tickets (${TICKETS / 2 + 1 + round})`;
    return timeNews(page, () => demo.tell("LINE_ITEMS_STARTED", event), shows(shown));
  });
  const redraw = await median(() => page.evaluate<number>("timeRedraw()"));
  const bare = await measureBare(page);
  return [
    { what: `new order until it shows, ${TICKETS} in the kitchen`, ...bare.list(order), goal: 2 },
    { what: "started order until it is in the other column", measured: start, goal: 100, unit: "ms" },
    { what: "the kitchen's redraw every 15 s", measured: redraw, goal: 100, unit: "ms" },
  ];
}

/** Half of them are in the making. */
function giveTickets({ office }: Demo) {
  const { products } = exampleMenu;
  office.db.change(() => {
    for (let index = 0; index < TICKETS; index++) {
      // Orders are five seconds apart, the oldest first: ticket 0 was sent 25 minutes ago.
      const DATE_SENT = Date.now() - (TICKETS - index) * 5000;
      // The first 150 tickets have not been started, the rest have. The date goes on the ticket
      // and on each of its lines, so that both agree.
      const DATE_STARTED = index < TICKETS / 2 ? null : DATE_SENT + 60_000;
      // Tickets have one to five lines of neighbouring products, and the remainder wraps round at
      // the end of the menu. Ticket 7 gets three lines, counted from place 49.
      const ITEMS = Array.from({ length: 1 + (index % 5) }, (_, line) => ({
        ...exampleLine(products[(index * 7 + line) % products.length]!),
        DATE_STARTED,
      }));
      office.tickets.put(examplePaidTicket({ NAME: `Order ${index}`, DATE_SENT, DATE_STARTED, ITEMS }));
    }
  });
}
