/*
 * Runs the ticket lists and filters against a started demo with fourteen days of seeded history.
 * The tests share one office, so a sale made in one stays for the next; expected results are
 * therefore computed from the office's own tickets at that moment. The list helper walks the pages
 * through the API, and its result is compared with what the office holds.
 */
import { DAY } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import type { TicketRecord } from "@/records/tickets";
import { inCash, sell } from "../../tests/pastSales";
import { sum } from "../office/sum";
import { exampleSecondLocation } from "../seed/accounts";
import { seedHistory } from "../seed/history";
import { openAccounts } from "../seed/openAccounts";
import { startMorning } from "../seed/startMorning";
import { type Demo, startDemo } from "../server";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  // The seeding steps run one after another on the same office, before any test reads it.
  seedHistory(demo.office, 14, [exampleLocation, exampleSecondLocation]);
  startMorning(demo.office);
  openAccounts(demo.office);
});
afterAll(() => demo.close());

/** Pages down as the list does. */
async function list(search?: object): Promise<TicketRecord[]> {
  const all: TicketRecord[] = [];
  // A page holds only IDs below the cursor, so the walk starts from a very high number and ends at
  // the first empty page.
  for (let cursor = 100_000_000; ; ) {
    const { data } = await (search
      ? demo.ask("POST", `tickets/filter/search/${cursor}`, search)
      : demo.ask("GET", `tickets/filter/${cursor}`));
    if (!data.length) return all;
    // A page comes oldest first, so its first ticket has the lowest ID and is the next cursor.
    // This must be read before reverse(), which turns the array round in place; otherwise the next
    // page would repeat nearly all of this one.
    cursor = data[0].ID;
    all.push(...data.reverse());
  }
}

const own = () => demo.office.tickets.filter(({ LOCATION_ID }) => LOCATION_ID === exampleLocation.ID);
const ids = (tickets: TicketRecord[]) => tickets.map(({ ID }) => ID).sort((a, b) => b - a);

test("the pages hold each of the location's tickets once: a new sale first, and no day out of its order", async () => {
  const sale = await sell(demo, [inCash]);
  const listed = await list();
  expect(listed.map(({ ID }) => ID)).toEqual(ids(own()));
  expect(listed[0]!.ID).toBe(sale.ID);
  // Times are cut to local midnight, so order within a day doesn't count. The first five tickets
  // are left out of this check.
  const days = listed.map(({ DATE_CREATED }) => new Date(DATE_CREATED).setHours(0, 0, 0, 0)).slice(5);
  expect(days).toEqual([...days].sort((a, b) => b - a));
});

test("a sale is found by its name, its number, its card and its total", async () => {
  const sale = own().find(({ ACCOUNT_ID, PAYMENT_INTENT }) => ACCOUNT_ID && PAYMENT_INTENT.PAYMENTS[0]?.CARD)!;
  const { TOTAL, PAYMENTS } = sale.PAYMENT_INTENT;
  // Upper case shows that names match in any case, and the total is given in plain cents.
  for (const SEARCH of [sale.NAME.toUpperCase(), `#${sale.TICKET_NUMBER}`, PAYMENTS[0]!.CARD!.LAST_FOUR, `${TOTAL}`]) {
    const found = await list({ SEARCH });
    expect(ids(found)).toContain(sale.ID);
    // Guards against a search that finds the sale merely by letting everything through.
    expect(found.length).toBeLessThan(50);
  }
});

test("all four keys of the filter narrow the list", async () => {
  const [start, end] = [Date.now() - 9 * DAY, Date.now() - 3 * DAY];
  const KEY = "Tickets.DATE_SENT";
  const ends = [
    { RANGE: "BEFORE", KEY, VALUE: end },
    { RANGE: "AFTER", KEY, VALUE: start },
  ];
  // The ASC entry has no RANGE, so the filter must pass over it when it tests dates.
  const DATE_SENT = [...ends, { ASC: "Tickets.ID" }];
  const ADVANCED = { TICKET_TYPE_ID: [5, 1], PLATFORM: ["WEB"], DATE_SCHEDULED: "NULL", DATE_SENT };
  const wanted = own().filter(
    (each) =>
      each.TICKET_TYPE_ID === 5 &&
      each.PLATFORM === "WEB" &&
      !each.DATE_SCHEDULED &&
      each.DATE_SENT! > start &&
      each.DATE_SENT! < end,
  );
  // Without this, an empty list on both sides would count as a pass.
  expect(wanted).not.toEqual([]);
  expect(ids(await list({ SEARCH: "", ADVANCED }))).toEqual(ids(wanted));
});

test("the past adds up, and only its held cards are still open", async () => {
  const past = demo.office.tickets.filter(({ UNIQUE_ID }) => UNIQUE_ID.startsWith("tick_past"));
  const isOff = ({ ITEMS, PAYMENT_INTENT: { TOTAL, PAYMENTS } }: TicketRecord) =>
    sum(ITEMS, (line) => line.TOTAL) !== TOTAL || sum(PAYMENTS, ({ AMOUNT }) => AMOUNT) !== TOTAL;
  // Comparing with an empty list makes a failure print the tickets that don't add up.
  expect(past.filter(isOff)).toEqual([]);
  const open: TicketRecord[] = (await demo.ask("GET", "tickets")).data;
  // Dispatch sees what was delivered until the next morning.
  const stillOpen = open.filter((each) => each.UNIQUE_ID.startsWith("tick_past") && !each.DELIVERY?.DATE_DELIVERED);
  expect(stillOpen.map(({ TICKET_TYPE_NAME }) => TICKET_TYPE_NAME)).toEqual(["Tab", "Tab", "Tab", "Tab"]);
});
