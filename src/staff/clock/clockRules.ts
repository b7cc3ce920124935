import { officeTime } from "@/backoffice/officeTime";
import { HOUR, MINUTE, type Time } from "@/records/common";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { Employee } from "@/records/shop";
import type { Shift, Timesheet } from "@/records/staff";
import { dayjs } from "@/values/dates";

/** A part of a minute doesn't count. */
export const minutesBetween = (from: Time, to: Time): number => Math.trunc((to - from) / MINUTE);

/** 450 minutes are "7.5". */
export const hoursWorked = ({ AMOUNT_MINUTES }: Timesheet): string =>
  String(Math.round(((AMOUNT_MINUTES ?? 0) / 60) * 100) / 100);

/** Nobody clocked out: most back offices cut such a card at 24 hours. */
export const isOverlong = ({ DATE_START, DATE_END }: Timesheet): boolean =>
  DATE_END != null && Math.trunc((DATE_END - DATE_START) / HOUR) >= 24;

/** Whether the employee's shift of today is further away than the location allows. */
export function checkClockInEarly(employee: Employee, shifts: Shift[], settings: LocationSettings, now = officeTime()) {
  const [dayStart, dayEnd] = [+dayjs(now).startOf("day"), +dayjs(now).endOf("day")];
  const shift = shifts.find(
    ({ EMPLOYEE_ID, DATE_START }) => EMPLOYEE_ID === employee.ID && DATE_START > dayStart && DATE_START < dayEnd,
  );
  const minutes = shift ? minutesBetween(now, shift.DATE_START) : 0;
  return (
    minutes !== 0 && minutes > Number.parseInt(locationSetting(settings, "TIME_CARD_CLOCK_IN_MINUTES_EARLY") || "1", 10)
  );
}

/** A row of the time clock: one card, or all those of an employee whose tips wait. */
export interface CardRow {
  /** A card may stand in two sections. */
  ID: string;
  item: Timesheet;
  unblessedTimesheets?: Timesheet[];
}

const byNewestStart = (a: Timesheet, b: Timesheet) => b.DATE_START - a.DATE_START;
const toRows = (kind: string, cards: Timesheet[]): CardRow[] =>
  cards.map((item) => ({ ID: `${kind} ${item.ID}`, item }));

/** What wants somebody's attention, in sections; none of them is empty. */
export function listOnShift(cards: Timesheet[]): { title: string; data: CardRow[] }[] {
  const waiting: Record<number, Timesheet[]> = {}; // whole-number keys are listed in ascending order
  for (const card of cards) {
    if (card.DATE_END == null || card.DATE_BLESSED != null) continue;
    waiting[card.EMPLOYEE_ID] ??= [];
    waiting[card.EMPLOYEE_ID]!.push(card);
  }
  const payouts = Object.entries(waiting).map(([employee, own]): CardRow => {
    own.sort((a, b) => b.DATE_END! - a.DATE_END!);
    return { ID: `payout ${employee}`, item: own[0]!, unblessedTimesheets: own };
  });
  const open = cards.filter(({ DATE_END }) => DATE_END == null);
  const overlong = cards.filter((card) => isOverlong(card) && !card.APPROVED).sort(byNewestStart);
  return [
    { title: "Tip Payouts", data: payouts },
    { title: "On Shift", data: toRows("open", open) },
    { title: "Autoclocked Shifts", data: toRows("overlong", overlong) },
  ].filter(({ data }) => data.length > 0);
}

/** The cards that ended since this time yesterday, also those that were forgotten and began the day before it. */
export function listTodaysCards(cards: Timesheet[], now = officeTime()): CardRow[] {
  const since = +dayjs(now).subtract(1, "day");
  return toRows("today", cards.filter(({ DATE_END }) => DATE_END != null && DATE_END > since).sort(byNewestStart));
}
