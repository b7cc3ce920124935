/*
 * Checks the texts and ages that the kitchen shows, against a fixed moment instead of the running
 * clock.
 */
import { exampleTicket } from "@/records/examples/tickets";
import type { KitchenTicket } from "@/store/kitchenTickets";
import { scheduledDay } from "./scheduledDay";
import { ageOf, formatAge } from "./ticketAge";

/**
 * Months count from 0: this is 4 May, 18:00 local time.
 */
const NOW = new Date(2026, 4, 4, 18).getTime();
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

// Parts of a second are cut off, not rounded: 119.6 is still "1:59".
test.each([
  [119.6, "1:59"],
  [120.6, "2:00"],
  [9, "0:09"],
  [75 * 60, "75:00"],
  [-20, "0:00"], // by a clock that is behind
])("%s seconds are %s", (age, text) => expect(formatAge(age)).toBe(text));

test.each<[what: string, ticket: Partial<KitchenTicket>, minutes: number]>([
  ["done, not closed yet", { DATE_COMPLETED: NOW - 4 * MINUTE }, 10],
  ["done and closed", { DATE_COMPLETED: NOW - 4 * MINUTE, DATE_CLOSED: NOW - 2 * MINUTE }, 8],
  ["a later send of a table", { BATCH_ID: 2 }, 3],
  ["an earlier send, done", { BATCH_ID: 1 }, 5],
])("a ticket's age: %s", (_, more, minutes) => {
  const DATE_CREATED = NOW - 10 * MINUTE;
  const BATCHES = [
    { ID: 1, DATE_CREATED, DATE_SENT: DATE_CREATED, DATE_COMPLETED: NOW - 5 * MINUTE },
    { ID: 2, DATE_CREATED: NOW - 3 * MINUTE, DATE_SENT: NOW, DATE_COMPLETED: null },
  ];
  // The first two rows leave BATCH_ID undefined, so no batch matches and the ticket's own dates
  // count.
  const ticket = { ...exampleTicket({ DATE_CREATED, BATCHES, ...more }), FILTERED_ITEMS: [], BATCH_ID: more.BATCH_ID };
  expect(ageOf(ticket, NOW)).toBe(minutes * 60);
});

// From 18:00, 7 hours lead past midnight and 29 to 23:00 tomorrow. 36 hours are one and a half
// days, rounded down.
test.each([
  [2, "Today"],
  [7, "Tomorrow"],
  [29, "Tomorrow"],
  [36, "1 day"], // the day after tomorrow
  [5 * 24, "5 days"],
  [-30, "Today"],
])("an order due in %s hours, at six in the evening: %s", (hours, label) => {
  expect(scheduledDay(NOW + hours * HOUR, NOW).label).toBe(label);
});
