import { examplePaidTicket, exampleTicket } from "@/records/examples/tickets";
import { filterSavedTickets, readDeviceFilter, SAVED_TICKET_TABS } from "./savedTickets";

const at = (day: number, hour: number) => new Date(2026, 2, day, hour).getTime();

test.each([
  ["made last evening, seen at night", at(8, 3), at(7, 23), null, ["ASAP"]],
  ["made at night, seen in the morning", at(8, 10), at(8, 3), null, ["PAST"]],
  ["made at five, also where the clocks were changed that night", at(8, 10), at(8, 5), null, ["ASAP"]],
  ["due earlier today", at(8, 15), at(1, 9), at(8, 8), ["SCHEDULED"]],
  ["due yesterday", at(8, 15), at(1, 9), at(7, 16), ["PAST"]],
  ["made tomorrow, by a clock that is ahead", at(8, 15), at(9, 9), null, []],
])("a ticket %s has its tab", (_, now, DATE_CREATED, DATE_SCHEDULED, expected) => {
  const tickets = [exampleTicket({ DATE_CREATED, DATE_SCHEDULED })];
  const tabs = Object.values(SAVED_TICKET_TABS).map(({ value }) => value);
  expect(tabs.filter((tab) => filterSavedTickets(tickets, { queue: [], tab, now }).length)).toEqual(expected);
});

test("only what can still be paid is listed, of the chosen devices", () => {
  const [mine, theirs] = [exampleTicket({ DEVICE_ID: 1 }), exampleTicket({ DEVICE_ID: 2 })];
  const never = [{ DATE_VOIDED: 1 }, { FROM_CHECKOUT: 1 as const }, { TICKET_TYPE_TYPE: "TABLE" }].map(exampleTicket);
  const list = (setting: unknown) =>
    filterSavedTickets([mine, ...never, examplePaidTicket(), theirs], {
      queue: [],
      devices: readDeviceFilter(setting),
    });
  for (const all of ["[]", "*", "12", undefined]) expect(list(all)).toEqual([mine, theirs]);
  expect(list("[2,99]")).toEqual([theirs]);
});
