import { readFileSync } from "node:fs";
import { join } from "node:path";
import { definitions, findWrong, readType } from "./records";
import { isCurrent, recordsPage } from "./recordsPage";
import { findEventFaults, findFaults, findKnown, findReplyFaults } from "./requests";

const page = readFileSync(join(__dirname, "../docs/requests.md"), "utf8");

test("docs/records.md has the records as the app knows them; `npm run records` writes it anew", () => {
  expect(isCurrent()).toBe(true);
});

test("every record that the page names is there, or on the page of records", () => {
  const helpers = ["Partial", "Record", "Pick", "Omit"];
  const cells = [...page.matchAll(/^\| `.*$/gm)].flatMap(([row]) => [...row.matchAll(/`([^`]+)`/g)]);
  const names = cells.flatMap(([, code]) => code!.match(/\b[A-Z][a-z]\w*/g) ?? []);
  const isTold = (name: string) =>
    definitions().get(name)?.file === "requests.md" || recordsPage().includes(`\n## ${name}\n`);
  expect(names.filter((name) => !helpers.includes(name) && !isTold(name))).toEqual([]);
});

test("the page's examples are what it says they are", () => {
  const examples = [...page.matchAll(/```json ([^\n]*)\n(.*?)```/gs)];
  expect(examples.map(([, type, text]) => [type, findWrong(readType(type!), JSON.parse(text!))])).toEqual([
    ["Partial<LocationCache>", []],
    ["TicketRecord", []],
    ["ProcessorPaymentIntent", []],
  ]);
});

test("what doesn't fit the tables is named, in requests, replies and events", () => {
  const known = (method: string, path: string) => findKnown("general", method, path)!;
  expect(findFaults(known("POST", "login/initiate"), { PHONE: 14155550134, OS: "web" })).toEqual([
    "PHONE can't be 14155550134",
  ]);
  expect(findFaults(known("PATCH", "settings"), { SETTINGS: { TIP_MOOD: "AFTER" } })).toEqual([
    "SETTINGS.TIP_MOOD isn't known",
  ]);
  expect(findFaults(known("PUT", "tickets/1/promotions"), { PROMOTIONS: [{ ID: 1, COLOR: "red" }] })).toEqual([
    "PROMOTIONS.COLOR isn't known",
  ]);
  expect(findReplyFaults(known("GET", "tables"), [{ ID: "1", UNIQUE_ID: "table_1", SEATS: 4 }])).toEqual([
    "NAME lacks",
    "ID can't be 1",
  ]);
  expect(findReplyFaults(known("GET", "cashboxManagement/active"), null)).toEqual([]);
  expect(findEventFaults("TICKET_SENT", 12)).toEqual([]);
  expect(findEventFaults("TICKET_COMPLETED", { TICKET: 12 })).toEqual(["TICKET can't be 12"]);
});
