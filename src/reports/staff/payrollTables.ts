// What a row of the time card report opens into.
import { DAY, MINUTE, type Time } from "@/records/common";
import type { PaidCard, Payroll } from "@/records/reports";
import type { Break } from "@/records/staff";
import type { PopoutTable } from "@/ui/table/TablePopoutModal";
import { dayjs } from "@/values/dates";
import { minutesToHours } from "@/values/minutesToHours";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { money, plain, showing } from "../frame/cells";

/**
 * Decided by the caller, so that the tables needn't know about settings, permissions or filters.
 */
type View = Record<"hasOvertime" | "hasDouble" | "isByRole" | "hasBreaks" | "showsRates", boolean>;

/**
 * The time cards always come first. The pay rates need permission, and the overtime weeks need
 * actual overtime and a view by employee.
 */
export function payrollTables(payroll: Payroll, view: View): PopoutTable[] {
  const { TIMESHEETS, PAY_RATES, PAY_WEEK_BREAKDOWN, PAY_TOTALS, PAY_SUMMARY } = payroll;
  // Copied first, because sort works in place and would reorder the caller's payroll.
  const cards = [...(TIMESHEETS ?? [])].sort((a, b) => a.DATE_START - b.DATE_START);
  // The breakdown is keyed by the start of each week, and object keys are texts, so the key is
  // made a number again for the date arithmetic in the column.
  const weeks = Object.entries(PAY_WEEK_BREAKDOWN ?? {}).map(([start, week]) => ({
    START_DATE: Number(start),
    ...week,
  }));
  // Overtime in either record is enough. A missing one becomes NaN, which isn't above 0.
  const ranOver = [PAY_TOTALS, PAY_SUMMARY].some((pay) => Number(pay?.AMOUNT_OVERTIME_MINUTES) > 0);
  // A table that doesn't apply is `false` at this point, and the filter takes it out.
  return [
    { label: "Time Cards", columns: getTimeCardsColumns(view), rows: cards },
    view.showsRates && { label: "Pay Rates", columns: getPayRatesColumns(), rows: PAY_RATES ?? [] },
    ranOver && !view.isByRole && { label: "Overtime Calculations", columns: getOvertimeColumns(), rows: weeks },
  ].filter((table) => table !== false);
}

/**
 * Columns that don't apply are `false` until the filter at the end. By role, each card names the
 * employee; otherwise it names the role, as the employee is already in the title.
 */
const getTimeCardsColumns = ({ hasOvertime, hasDouble, isByRole, hasBreaks }: View) =>
  [
    plain("Location", "TIMESHEET_LOCATION_NAME"),
    isByRole
      ? plain("Name", "FULL_NAME")
      : showing(plain("Role", "ROLE"), (card: PaidCard) => card.ROLE_NAME || "No Role"),
    showing(plain("Date", "DATE_START", 300), (card: PaidCard) => span(card.DATE_START, card.DATE_END)),
    showing(plain("Scheduled Date", "SHIFT_DATE_START", 300), ({ SHIFT_DATE_START, SHIFT_DATE_END }: PaidCard) =>
      SHIFT_DATE_START && SHIFT_DATE_END ? span(SHIFT_DATE_START, SHIFT_DATE_END) : "",
    ),
    hasOvertime && earned("Regular", "AMOUNT_REGULAR_MINUTES", "AMOUNT_REGULAR_GROSS"),
    hasOvertime && earned("OT", "AMOUNT_OVERTIME_MINUTES", "AMOUNT_OVERTIME_GROSS"),
    hasDouble && earned("2x OT", "AMOUNT_DOUBLE_OVERTIME_MINUTES", "AMOUNT_DOUBLE_OVERTIME_GROSS"),
    hasBreaks &&
      showing(
        plain("Unpaid Breaks", "UNPAID_BREAK_DURATION"),
        ({ BREAKS }: PaidCard) => `${fetchUnpaidBreaksTotalMinutes(BREAKS)} mins`,
      ),
    earned("Total", "AMOUNT_MINUTES", "AMOUNT_PAYED"),
  ].filter((column) => column !== false);

const getPayRatesColumns = () => [
  plain("Name", "PAY_RATE_NAME"),
  plain("Role", "ROLE_NAME"),
  money("Rate", "PAY_RATE_AMOUNT"),
  showing(plain("Hours Worked", "AMOUNT_MINUTES"), (rate: Figures) => minutesToHours(rate.AMOUNT_MINUTES)),
  money("Pay Earned", "AMOUNT_PAYED"),
];

/**
 * A week shows its first and last day, so 6 days are added and not 7: one starting on March 3
 * reads "03/03 - 03/09".
 */
const getOvertimeColumns = () => [
  showing(
    plain("Work Week", "START_DATE"),
    ({ START_DATE }: { START_DATE: Time }) => `${utcDay(START_DATE)} - ${utcDay(START_DATE + 6 * DAY)}`,
  ),
  earned("Regular", "AMOUNT_REGULAR_MINUTES", "AMOUNT_REGULAR_WAGE"),
  earned("Overtime", "AMOUNT_OVERTIME_MINUTES", "AMOUNT_OVERTIME_WAGE"),
];

type Figures = Record<string, number | undefined>;

/**
 * Takes raw minutes and turns them into hours itself, so the fields named here must be those in
 * minutes.
 */
const earned = (label: string, minutes: string, pay: string) =>
  showing(
    plain(label, minutes),
    (row: Figures) => `${minutesToHours(row[minutes])} hrs (${toDollars(row[pay], true)})`,
  );

/** An open card ends with the dash. */
const span = (start: Time, end: Time | null) =>
  [start, end].map((time) => (time ? dayjs(time).format("MM/DD h:mm A") : "")).join("-");

/** Work weeks are those of UTC, wherever the tablet stands. */
function utcDay(time: Time) {
  // getUTCMonth counts from 0, hence the 1 added to it. Local getters could show the day before or
  // after.
  const date = new Date(time);
  return [date.getUTCMonth() + 1, date.getUTCDate()].map((number) => String(number).padStart(2, "0")).join("/");
}

/** Where two overlap, their time counts once, as it is taken off the pay. */
function fetchUnpaidBreaksTotalMinutes(breaks: Break[] | null | undefined): number {
  // The latest moment already covered by the breaks gone through so far.
  let passed = 0;
  // The filter also makes a new array, so the sort below leaves the card's own list as it was.
  const unpaid = (breaks ?? []).filter(({ IS_PAID, DATE_START }) => !IS_PAID && DATE_START != null);
  // Going by start time is what makes one running end enough to find overlaps.
  return sumOf(
    unpaid.sort((a, b) => a.DATE_START - b.DATE_START),
    ({ DATE_START, DATE_END }) => {
      // A break counts only from where the earlier ones ended. With one from minute 0 to 30 and
      // one from 20 to 50, the second starts at 30 and adds 20, so the sum is 50 and not 60.
      const start = Math.max(DATE_START, passed);
      // A break without an end, or inside an earlier one, leaves `passed` at `start` and adds 0.
      passed = Math.max(start, DATE_END ?? 0);
      // Rounded down for each break and not for the sum: two separate breaks of 90 seconds give 2
      // minutes, not 3.
      return Math.floor((passed - start) / MINUTE);
    },
  );
}
