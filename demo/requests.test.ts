/*
 * Holds docs/requests.md to what the demo office does. The page is read once as text, and its
 * tables and JSON examples are taken out with patterns. The first tests check that the named
 * records exist and that the examples have the shape they claim. The long one then replays the
 * examples as a day's trade against a started office, moving a fake clock along, so its steps
 * depend on their order. The last feeds small wrong bodies to the checks of requests, replies and
 * events.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { LineItem } from "@/records/tickets";
import { fakeDate } from "../tests/fakeDate";
import { inCash, sell } from "../tests/pastSales";
import { definitions, findWrong, readType } from "./records";
import { isCurrent, recordsPage } from "./recordsPage";
import { findEventFaults, findFaults, findKnown, findReplyFaults } from "./requests";
import { type Demo, startDemo } from "./server";

const page = readFileSync(join(__dirname, "../docs/requests.md"), "utf8");

test("docs/records.md has the records as the app knows them; `npm run records` writes it anew", () => {
  expect(isCurrent()).toBe(true);
});

test("every record that the page names is there, or on the page of records", () => {
  const helpers = ["Partial", "Record", "Pick", "Omit"];
  // Takes the code spans from table rows that begin with a code cell, which leaves out the heads
  // and rulers.
  const cells = [...page.matchAll(/^\| `.*$/gm)].flatMap(([row]) => [...row.matchAll(/`([^`]+)`/g)]);
  // A capital followed by a small letter marks a record's name, so `DATE_CREATED` yields nothing.
  const names = cells.flatMap(([, code]) => code!.match(/\b[A-Z][a-z]\w*/g) ?? []);
  const isTold = (name: string) =>
    definitions().get(name)?.file === "requests.md" || recordsPage().includes(`\n## ${name}\n`);
  expect(names.filter((name) => !helpers.includes(name) && !isTold(name))).toEqual([]);
});

/**
 * The words after "json" on the fence give the type, and "part of" before it marks an example that
 * leaves fields out.
 */
const examples = [...page.matchAll(/```json (part of )?([^\n]*)\n(.*?)```/gs)].map(([, part, type, text]) => ({
  isPart: part !== undefined,
  type: readType(type!),
  value: JSON.parse(text!),
}));

test("the page's examples are what it says they are", () => {
  // Such a part may lack fields, so those faults are dropped; unknown fields and wrong values
  // still count.
  const faults = examples.flatMap(({ isPart, type, value }) =>
    findWrong(type, value, true).filter((fault) => !isPart || !fault.endsWith(" lacks")),
  );
  expect(faults).toEqual([]);
});

let demo: Demo | undefined;
// Runs even if the test fails halfway, and does nothing if the office never started.
afterAll(() => demo?.close());

test("the first day goes as the page tells it", async () => {
  // Taken by their position on the page, the first and third skipped: an example added or moved
  // there shifts these names.
  const [, sale, , reopened, past, ADVANCED, voided, refunded, summary] = examples.map(({ value }) => value);
  // The clock is set before the office starts, so that what it dates on starting belongs to the
  // page's day.
  fakeDate(sale.DATE_CREATED);
  const office = await startDemo({ isPlain: false });
  demo = office;
  const ask = async (method: string, path: string, body?: object) => (await office.ask(method, path, body)).data;
  const ITEMS = sale.ITEMS.map((line: LineItem) => ({ ...line, ID: line.CART_ID }));
  await sell(office, [inCash], { ITEMS });
  // The steps on lines below use this second sale's ticket; the first one's ID is dropped.
  const { ID } = await sell(office, [inCash], { ITEMS });
  const line = { ITEMS: [reopened.ITEMS[0].ID] };
  // Times stamped by the next requests can match the example only if the clock stands at its
  // start.
  jest.setSystemTime(reopened.DATE_STARTED);
  await ask("PATCH", `tickets/${ID}/lines`, line);
  await ask("POST", `tickets/${ID}/lines`, line);
  await ask("POST", `tickets/${ID}/reset`, line);
  expect(await ask("GET", "tickets")).toContainEqual(expect.objectContaining({ ID }));
  expect(await ask("GET", `tickets/${ID}`)).toMatchObject(reopened);

  expect(await ask("GET", "tickets/filter/100000000")).toMatchObject(past);
  expect(await ask("POST", "tickets/filter/search/100000000", { SEARCH: "514", ADVANCED })).toMatchObject(past);

  jest.setSystemTime(voided.DATE_VOIDED);
  await ask("POST", `tickets/${voided.ID}/void`);
  expect(await ask("GET", `tickets/${voided.ID}`)).toMatchObject(voided);
  const all = { ITEMS: [refunded.ticket.ITEMS[0].ID] };
  expect(await ask("POST", `tickets/${voided.ID}/refund`, all)).toMatchObject(refunded);
  const day = { START_EPOCH: sale.DATE_CREATED, END_EPOCH: voided.DATE_VOIDED, LOCATION_ID_ARRAY: [12] };
  const asked = { ...day, EXECUTE_REPORTS: ["TIMESPAN"], EXCLUDE_THIRD_PARTY: false };
  expect(await ask("POST", "report/salessummary", asked)).toMatchObject(summary);
});

test("what doesn't fit the tables is named, in requests, replies and events", () => {
  const known = (method: string, path: string) => findKnown("general", method, path)!;
  expect(findFaults(known("POST", "login/initiate"), { PHONE: 14155550134, OS: "web" })).toEqual([
    "PHONE can't be 14155550134",
  ]);
  expect(findFaults(known("PATCH", "settings"), { SETTINGS: { TIP_MOOD: "AFTER" } })).toEqual([
    "SETTINGS.TIP_MOOD isn't known",
  ]);
  // Faults in a list name the field without the item's place, so it is PROMOTIONS.COLOR whichever
  // promotion has it.
  expect(findFaults(known("PUT", "tickets/1/promotions"), { PROMOTIONS: [{ ID: 1, COLOR: "red" }] })).toEqual([
    "PROMOTIONS.COLOR isn't known",
  ]);
  expect(findReplyFaults(known("GET", "tables"), [{ ID: "1", UNIQUE_ID: "table_1", SEATS: 4 }])).toEqual([
    "NAME lacks",
    "ID can't be 1",
  ]);
  expect(findReplyFaults(known("GET", "cashboxManagement/active"), null)).toEqual([]);
  // An event missing from the tables would give "no device knows it", so the empty list also shows
  // that this one is listed.
  expect(findEventFaults("TICKET_SENT", 12)).toEqual([]);
  expect(findEventFaults("TICKET_COMPLETED", { TICKET: 12 })).toEqual(["TICKET can't be 12"]);
});
