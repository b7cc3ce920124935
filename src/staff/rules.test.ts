import { HOUR, MINUTE } from "@/records/common";
import { exampleEmployees } from "@/records/examples";
import { exampleChecklists, exampleRun } from "@/records/examples/checklists";
import type { StoreBank, Timesheet } from "@/records/staff";
import { startOfBusinessDay } from "@/values/businessDay";
import { findOpenRun } from "./banks/bankFigures";
import { checkClockInEarly, listOnShift, listTodaysCards } from "./clock/clockRules";

const NOON = new Date(2025, 5, 10, 12).getTime();

test.each([
  [undefined, 1.99, false],
  ["", 2, true],
  [0, 1, true],
  ["15", 15.5, false],
  [15, 16, true],
  ["soon", 300, false],
  [0, -30, false],
  [0, 13 * 60, false], // tomorrow's shift
])("with an allowance of %p, a shift in %p minutes is too far away: %p", (allowance, minutes, isEarly) => {
  const { cook } = exampleEmployees;
  const shifts = [{ EMPLOYEE_ID: cook.ID, EMPLOYEE_ROLE_ID: 4, DATE_START: NOON + minutes * MINUTE, DATE_END: 0 }];
  expect(checkClockInEarly(cook, shifts, { TIME_CARD_CLOCK_IN_MINUTES_EARLY: allowance }, NOON)).toBe(isEarly);
});

test("the time clock lists tips by employee, open cards, and cards that nobody closed", () => {
  const card = (ID: number, EMPLOYEE_ID: number, began: number, hours: number | null, more = {}) => {
    const DATE_START = NOON - began * HOUR;
    const DATE_END = hours && DATE_START + hours * HOUR;
    return { ID, EMPLOYEE_ID, DATE_START, DATE_END, DATE_BLESSED: null, APPROVED: 0, ...more } as Timesheet;
  };
  const cards = [
    card(1, 40, 80, 30),
    card(2, 40, 45, 23.9),
    card(8, 41, 50, 24, { DATE_BLESSED: 1 }),
    card(3, 9, 10, 4),
    card(4, 9, 2, null),
    card(5, 7, 23, 2, { DATE_BLESSED: 1 }),
    card(6, 7, 90, 30, { DATE_BLESSED: 1, APPROVED: 1 }),
  ];
  const sections = listOnShift(cards).map(({ title, data }) => [
    title,
    data.map(({ item, unblessedTimesheets = [item] }) => unblessedTimesheets.map(({ ID }) => ID)),
  ]);
  expect(sections).toEqual([
    ["Tip Payouts", [[3], [2, 1]]],
    ["On Shift", [[4]]],
    ["Autoclocked Shifts", [[8], [1]]],
  ]);
  expect(listTodaysCards(cards, NOON).map(({ item }) => item.ID)).toEqual([3, 5, 2]); // the last was forgotten
});

test("the business day turns at five", () => {
  const five = new Date(2025, 2, 1, 5).getTime();
  expect(startOfBusinessDay(five)).toBe(five);
  expect(startOfBusinessDay(five - 1)).toBe(new Date(2025, 1, 28, 5).getTime());
});

test("a bank waits for the newest run of every checklist that it depends on", () => {
  const { opening, closing } = exampleChecklists;
  const DEPENDENCIES = ["check_1", "check_2", "check_3", "task_4"].map((UNIQUE_ID, at) => ({
    DEPENDEE: { ID: at + 1, UNIQUE_ID },
  }));
  const bank = { TEMPLATE: { ID: 1, NAME: "", DEPENDENCIES } } as StoreBank;
  const others = [exampleRun(closing, { DATE_END: 1 }), exampleRun({ ...closing, ID: 4 })];
  const missed = exampleRun(opening, { DATE_START_BY: 1 });
  expect(findOpenRun(bank, [missed, ...others])).toBe(missed);
  expect(
    findOpenRun(bank, [missed, exampleRun(opening, { DATE_START_BY: 2, DATE_END: 3 }), ...others]),
  ).toBeUndefined();
});
