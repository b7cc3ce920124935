// Who works here, and when. A time card holds its breaks.
import { DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { isEmployeePermitted } from "@/records/permissions";
import type { Employee } from "@/records/shop";
import {
  type Break,
  isShortened,
  MANAGER_PERMISSIONS,
  type Shift,
  type Timesheet,
  type TipBucket,
} from "@/records/staff";
import { type Call, findLocation, Refusal } from "../call";
import { exampleBreakOptions, newCard, todaysShifts } from "../seed/staff";
import type { Database } from "./database";
import { FIRST_ID, type Located, listOwn } from "./located";
import type { Office } from "./office";
import { settingsOf } from "./settings";
import { sum } from "./sum";

export interface OfficeCard extends Located<Timesheet> {
  BREAKS: Break[];
  URL_IN?: string | null;
  URL_OUT?: string | null;
  /** What was scheduled, for a card of the past: the `shifts` are only today's. */
  SHIFT?: Pick<Shift, "DATE_START" | "DATE_END">;
  /** Its tips were handed out. If they change afterwards, the employee's next payout makes up for it. */
  IS_PAID_OUT?: boolean;
}

export const byPin = ({ employees }: Office, pin: string) => employees.find(({ PIN }) => PIN === pin);
export const isManager = (employee: Employee | null) => isEmployeePermitted(employee, MANAGER_PERMISSIONS);

export function findEmployee(office: Office, pin: unknown): Employee {
  const employee = typeof pin === "string" && byPin(office, pin);
  if (!employee) throw new Refusal("EMPLOYEE_INVALID");
  return employee;
}

export function staffTables(db: Database) {
  const now = Date.now();
  const timesheets = db.table<OfficeCard>("timesheets", []);
  // Written down, so that they don't begin anew with every start.
  if (!timesheets.list().length) {
    for (const employee of [exampleEmployees.manager, exampleEmployees.barista]) {
      const card = newCard(db.next("timesheet", FIRST_ID), employee, now - 2 * HOUR);
      timesheets.put({ ...card, BREAKS: [], LOCATION_ID: exampleLocation.ID });
    }
  }
  return {
    employees: db.table<Employee>("employees", Object.values(exampleEmployees)),
    timesheets,
    shifts: todaysShifts(now),
    tipBuckets: db.table<Located<TipBucket>>("tipBuckets", []),
  };
}

export const shiftsOf = ({ office, location }: Call) => (location.ID === exampleLocation.ID ? office.shifts : []);

export function staffCache(call: Call) {
  const since = Date.now() - 7 * DAY;
  const timesheets = listOwn(call, call.office.timesheets).filter(
    (card) => card.DATE_START > since || !card.DATE_BLESSED || (isShortened(card) && !card.APPROVED),
  );
  return {
    employees: call.office.employees.list(),
    timesheets,
    shifts: shiftsOf(call),
    tipBuckets: listOwn(call, call.office.tipBuckets),
    breaks: timesheets.flatMap(({ BREAKS }) => BREAKS),
    breakOptions: exampleBreakOptions,
  };
}

/** An employee has one at most, at whatever location. */
export const openCardOf = (office: Office, employee: number | null | undefined) =>
  office.timesheets.find(({ EMPLOYEE_ID, DATE_END }) => EMPLOYEE_ID === employee && DATE_END == null);

export const runningBreak = ({ BREAKS }: OfficeCard) => BREAKS.find(({ DATE_END }) => DATE_END == null);

/** The card with the minutes that were worked on it: unpaid breaks don't count. */
export function withMinutes(card: OfficeCard): OfficeCard {
  const { DATE_START: start, DATE_END: end } = card;
  if (end == null) return card;
  return { ...card, AMOUNT_MINUTES: Math.max(0, Math.floor((end - start - unpaidTime(card, start, end)) / MINUTE)) };
}

/** How much of that time unpaid breaks take, once where they overlap. */
export function unpaidTime({ BREAKS }: Pick<OfficeCard, "BREAKS">, from: Time, to: Time): Time {
  let passed = from;
  const unpaid = BREAKS.filter(({ IS_PAID }) => !IS_PAID).sort((a, b) => a.DATE_START - b.DATE_START);
  return sum(unpaid, ({ DATE_START, DATE_END }) => {
    const start = Math.max(DATE_START, passed);
    passed = Math.max(passed, Math.min(DATE_END ?? to, to));
    return Math.max(0, passed - start);
  });
}

export function findRole(employee: Employee, id: unknown) {
  const role = employee.EMPLOYEE_ROLES.find(({ ID }) => ID === id);
  if (!role) throw new Refusal("RECORD_NOT_FOUND");
  return role;
}

/** Opens a card in the role that the request names. */
export function clockIn(call: Call, employee: Employee, time: Time): OfficeCard {
  const { office, location, body, tell } = call;
  const role = findRole(employee, body.EMPLOYEE_ROLE_ID);
  const open = openCardOf(office, employee.ID);
  if (open) {
    const extra = [{ LOCATION_NAME: findLocation(open.LOCATION_ID)?.NAME }];
    const name = "TIME_CARD_ACTIVE";
    throw new Refusal(name, name, { error: { name }, extra });
  }
  const card = office.timesheets.put({
    ...newCard(office.db.next("timesheet", FIRST_ID), employee, time, role),
    BREAKS: [],
    LOCATION_ID: location.ID,
    URL_IN: photoOf(call),
  });
  tell("EMPLOYEE_CLOCK_IN", card);
  return card;
}

export function clockOut(call: Call, open: OfficeCard, time: Time): OfficeCard {
  const { office, tell } = call;
  if (runningBreak(open)) throw new Refusal("OPEN_BREAK");
  if (open.DELIVERY) throw new Refusal("DELIVERY_DRIVER_ACTIVE");
  if (time < open.DATE_START) throw new Refusal("DATE_INVALID");
  const DATE_END = Math.min(time, open.DATE_START + DAY);
  const DATE_BLESSED = waitsForPayout(office, open) ? null : time;
  const card = withMinutes({ ...open, DATE_END, DATE_BLESSED, URL_OUT: photoOf(call) });
  tell("EMPLOYEE_CLOCK_OUT", office.timesheets.put(card));
  return card;
}

const waitsForPayout = (office: Office, { LOCATION_ID }: OfficeCard) =>
  settingsOf(office, LOCATION_ID).REQUIRE_TIME_CARD_BLESSINGS === "1";

const photoOf = ({ body }: Call) => (typeof body.URL === "string" ? body.URL : null);

/** Keeps a break that has ended or was corrected, and answers with its card. */
export function saveBreak({ office, tell }: Call, card: OfficeCard, rest: Break): OfficeCard {
  tell("BREAK_END", rest);
  const BREAKS = card.BREAKS.map((held) => (held.ID === rest.ID ? rest : held));
  return office.timesheets.put(withMinutes({ ...card, BREAKS }));
}

/** A tip of that time: whoever was on shift then and has been paid out since waits for another payout. */
export function awaitPayout(call: Call, time: Time): void {
  const { office, tell } = call;
  const paid = listOwn(call, office.timesheets).filter(
    ({ DATE_BLESSED, DATE_START, DATE_END }) => DATE_BLESSED && DATE_START <= time && time <= (DATE_END ?? time),
  );
  for (const card of paid.filter((each) => waitsForPayout(office, each))) {
    tell("EMPLOYEE_CLOCK_OUT", office.timesheets.put({ ...card, DATE_BLESSED: null }));
  }
}
