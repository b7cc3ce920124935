/*
 * Measures the dispatch screen with 300 deliveries and 20 drivers on a slowed processor: opening
 * it, selecting a delivery, and seeing a claimed one leave. The orders are written into the demo's
 * office first, and the waits are expressions on the map's markers and the checkboxes in the page.
 * Claims come after selections because they take deliveries away, and the bare list is last
 * because it replaces the app in the page.
 */
import { exampleProducts } from "@/records/examples/products";
import { addDelivery } from "../demo/seed/deliveries";
import { nearCafe } from "../demo/seed/zones";
import type { Demo } from "../demo/server";
import { restart } from "../e2e/steps";
import { measureBare } from "./bare";
import { type Bench, median, onTablet, shows, slowDown, timeNews, timeTap } from "./measure";

const ORDERS = 300;
const DRIVERS = 20;

/** Dispatch on its busiest evening. */
export default () => onTablet(({ demo }) => giveOrders(demo), measure);

async function measure({ page, demo }: Bench) {
  await slowDown(page);
  const markers = `document.querySelectorAll(".map-marker button").length`;
  const entry = page.getByRole("button", { name: "Delivery", exact: true });
  const opening = await median(async () => {
    await restart(page); // each time it is the first visit since the start
    await page.getByRole("button", { name: "Menu" }).first().click();
    await page.waitForTimeout(2000);
    // More than 300 markers means that the deliveries are all on the map together with at least
    // one other marker; "Past Due" shows that the list is there, too.
    return timeTap(page, entry, `${markers} > ${ORDERS} && ${shows("Past Due")}`);
  }, 5);
  await page.waitForTimeout(1000);
  const selected = `document.querySelectorAll("[role=checkbox][aria-checked=true]").length`;
  // Earlier ticks stay, so the number waited for grows with the round: round 2 ticks the third box
  // and waits for more than 2.
  const selection = await median((round) =>
    timeTap(page, page.getByRole("checkbox").nth(round), `${selected} > ${round}`),
  );
  const orders = demo.office.tickets.list();
  // Each round claims another order, and the limit falls with it: at most 300 markers after the
  // first claim, 299 after the second. The tickets are read once beforehand, so the rounds index a
  // fixed list.
  const event = await median((round) => {
    const claim = { ORDER: orders[round]!.DELIVERY, EMPLOYEE: { ID: 1000, FULL_NAME: "Driver 0" } };
    return timeNews(page, () => demo.tell("DELIVERY_CLAIM", claim), `${markers} <= ${ORDERS - round}`);
  });
  const bare = await measureBare(page);
  return [
    { what: `dispatch opens on ${ORDERS} deliveries, ${DRIVERS} drivers`, measured: opening, goal: 1000, unit: "ms" },
    { what: "a delivery is selected, and the map is on it", ...bare.list(selection), goal: 3 },
    { what: "a claimed delivery leaves list and map", measured: event, goal: 100, unit: "ms" },
  ];
}

function giveOrders({ office }: Demo) {
  office.db.change(() => {
    for (let at = 0; at < ORDERS; at++) {
      const order = { name: `Order ${at}`, house: 0, products: [exampleProducts.latte], due: 5 + at / 10 };
      const ticket = addDelivery(office, order);
      // Spreads the orders over a grid of 20 by 15 places, so no two share a spot: the first value
      // runs from -5 to 4.5 in halves, the second from -7 to 7. Order 45 gets -2.5 and -5.
      const ADDRESS = { ...ticket.DELIVERY!.ADDRESS, ...nearCafe((at % 20) / 2 - 5, Math.floor(at / 20) - 7) };
      office.tickets.put({ ...ticket, DELIVERY: { ...ticket.DELIVERY!, ADDRESS } });
    }
    // Drivers are copies of the first timesheet, so the demo must have one. Their IDs start at
    // 1000, and the claims above name the first of them.
    const card = office.timesheets.list()[0]!;
    for (let at = 0; at < DRIVERS; at++) {
      office.timesheets.put({ ...card, ID: 1000 + at, EMPLOYEE_ID: 1000 + at, FULL_NAME: `Driver ${at}`, DELIVERY: 1 });
    }
  });
}
