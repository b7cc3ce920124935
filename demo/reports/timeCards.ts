// The payroll: each employee's or each role's hours, pay and share of the tips.
import { MINUTE } from "@/records/common";
import type { PaidCard, Payroll, PayTotals, TimeCardGrouping, TimeCards, TipMethod } from "@/records/reports";
import { toDollars } from "@/values/money";
import type { Office } from "../office/office";
import { shopDay } from "../office/shopTime";
import { sum } from "../office/sum";
import { groupBy, groupsOf, totalsOf } from "./group";
import { type WorkedCard, workedCards, workWeekOf } from "./pay";
import { locationName, type Scope } from "./scope";
import { tipsByCard } from "./tips";

type Card = WorkedCard & PaidCard;

/**
 * The tips are worked out from all sales and cards of the locations, whatever the range, and then
 * looked up by the card's ID. The range only decides which cards are listed, so a card shows the
 * same tips in a report of a day and of a month.
 */
export function timeCards(scope: Scope, method: TipMethod, grouping: TimeCardGrouping): TimeCards {
  const tips = tipsByCard(scope, method);
  const cards = workedCards(scope).map((card) => ({
    ...withShift(scope.office, card),
    AMOUNT_TIPS: tips.get(card.ID) ?? 0,
  }));
  // By role, somebody who worked in two roles appears in two groups, each with the cards of that
  // role. The group's heading comes from its first card.
  const byRole = grouping === "ROLE";
  return {
    EMPLOYEE_TIMESHEET_BREAKDOWN: groupsOf(cards, (card) => (byRole ? card.ROLE_ID : card.EMPLOYEE_ID)).map((own) =>
      payroll(byRole ? own[0].ROLE_NAME : own[0].FULL_NAME, own),
    ),
    TOTALS: payTotals(cards),
  };
}

function withShift({ shifts }: Office, card: WorkedCard): Card {
  // A shift that the card itself names goes first. Otherwise it is the employee's first one that
  // starts on the same day, both days being read on the clock of the card's location. Without
  // either, the dates stay null.
  const shift =
    card.SHIFT ??
    shifts.find((each) => {
      const [scheduled, worked] = [each, card].map(({ DATE_START }) => shopDay(DATE_START, card.LOCATION_ID));
      return each.EMPLOYEE_ID === card.EMPLOYEE_ID && scheduled === worked;
    });
  return {
    ...card,
    TIMESHEET_LOCATION_NAME: locationName(card.LOCATION_ID),
    SHIFT_DATE_START: shift?.DATE_START ?? null,
    SHIFT_DATE_END: shift?.DATE_END ?? null,
  };
}

function payroll(FULL_NAME: string, cards: Card[]): Payroll {
  const PAY_TOTALS = payTotals(cards);
  // Sorted by number before they become an object, so that the weeks are entered from the earliest
  // to the latest.
  const weeks = [...groupBy(cards, (card) => workWeekOf(card.DATE_START, card.LOCATION_ID))].sort(([a], [b]) => a - b);
  return {
    FULL_NAME,
    BREAKS_OUT_OF_COMPLIANCE: cards.some(lacksMeal) ? 1 : 0,
    PAY_TOTALS,
    PAY_SUMMARY: { AMOUNT_OVERTIME_MINUTES: PAY_TOTALS.AMOUNT_OVERTIME_MINUTES },
    TIMESHEETS: cards,
    PAY_WEEK_BREAKDOWN: Object.fromEntries(weeks.map(([start, own]) => [start, workWeek(payTotals(own))])),
    PAY_RATES: groupsOf(cards, ({ ROLE_ID, RATE }) => `${ROLE_ID} ${RATE}`).map((own) => ({
      PAY_RATE_NAME: `${toDollars(own[0].RATE, true)} an hour`,
      ROLE_NAME: own[0].ROLE_NAME,
      PAY_RATE_AMOUNT: own[0].RATE,
      ...totalsOf(own, ["AMOUNT_MINUTES", "AMOUNT_PAYED"]),
    })),
  };
}

/** More than five hours of work want a break of half an hour. */
const lacksMeal = ({ AMOUNT_MINUTES, BREAKS }: WorkedCard) =>
  AMOUNT_MINUTES > 5 * 60 && !BREAKS.some(({ DATE_START, DATE_END }) => (DATE_END ?? 0) - DATE_START >= 30 * MINUTE);

/**
 * Overtime here is whatever isn't regular, double overtime included: of 3000 minutes with 2400
 * regular ones, 600 are overtime, however they were paid. The summary's AMOUNT_OVERTIME_MINUTES
 * leaves the double ones apart.
 */
const workWeek = (pay: PayTotals) => ({
  AMOUNT_REGULAR_MINUTES: pay.AMOUNT_REGULAR_MINUTES,
  AMOUNT_REGULAR_WAGE: pay.AMOUNT_REGULAR_GROSS,
  AMOUNT_OVERTIME_MINUTES: pay.AMOUNT_TOTAL_MINUTES - pay.AMOUNT_REGULAR_MINUTES,
  AMOUNT_OVERTIME_WAGE: pay.AMOUNT_PAYED - pay.AMOUNT_REGULAR_GROSS,
});

function payTotals(cards: Card[]): PayTotals {
  // Taken out of the rest because the result carries this sum under another name,
  // AMOUNT_TOTAL_MINUTES.
  const { AMOUNT_MINUTES, ...pay } = totalsOf(cards, [
    "AMOUNT_MINUTES",
    "AMOUNT_REGULAR_MINUTES",
    "AMOUNT_OVERTIME_MINUTES",
    "AMOUNT_DOUBLE_OVERTIME_MINUTES",
    "AMOUNT_REGULAR_GROSS",
    "AMOUNT_OVERTIME_GROSS",
    "AMOUNT_DOUBLE_OVERTIME_GROSS",
    "AMOUNT_PAYED",
    "AMOUNT_TIPS",
  ]);
  // Whoever clocks out and in again has two cards of one shift.
  const shifts = groupsOf(cards, ({ EMPLOYEE_ID, SHIFT_DATE_START }) => `${EMPLOYEE_ID} ${SHIFT_DATE_START}`);
  // Counts the first card of each group only: a shift from nine to five worked on two cards is 480
  // minutes, not 960. Cards without a shift add zero.
  const scheduled = sum(shifts, ([card]) => (card.SHIFT_DATE_END ?? 0) - (card.SHIFT_DATE_START ?? 0));
  // The average is per hour: 160.00 for 480 minutes gives 20.00. Without any minutes the `&&`
  // yields 0 instead of a division by zero.
  return {
    ...pay,
    AMOUNT_TOTAL_MINUTES: AMOUNT_MINUTES,
    AMOUNT_MINUTES_SCHEDULED: Math.round(scheduled / MINUTE),
    AMOUNT_STANDARD_PAY: pay.AMOUNT_PAYED,
    AVERAGE_WAGE: AMOUNT_MINUTES && Math.round((pay.AMOUNT_PAYED * 60) / AMOUNT_MINUTES),
  };
}
