// Who works here, and when. A time card holds its breaks.
import { type Cents, DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { isEmployeePermitted } from "@/records/permissions";
import type { Employee } from "@/records/shop";
import { type Break, MANAGER_PERMISSIONS, type Shift, type Timesheet, type TipBucket } from "@/records/staff";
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
}

export const employees: Employee[] = Object.values(exampleEmployees);
export const byPin = (pin: string) => employees.find(({ PIN }) => PIN === pin);
export const isManager = (employee: Employee | null) => isEmployeePermitted(employee, MANAGER_PERMISSIONS);

export function findEmployee(pin: unknown): Employee {
  const employee = typeof pin === "string" && byPin(pin);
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
  return { timesheets, shifts: todaysShifts(now), tipBuckets: db.table<Located<TipBucket>>("tipBuckets", []) };
}

export const shiftsOf = ({ office, location }: Call) => (location.ID === exampleLocation.ID ? office.shifts : []);

export function staffCache(call: Call) {
  const since = Date.now() - 7 * DAY;
  const timesheets = listOwn(call, call.office.timesheets).filter(
    ({ DATE_START, DATE_BLESSED }) => DATE_START > since || !DATE_BLESSED,
  );
  return {
    employees,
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
  const within = (rest: Break) => Math.max(0, Math.min(rest.DATE_END ?? end, end) - Math.max(rest.DATE_START, start));
  const unpaid = sum(card.BREAKS, (rest) => (rest.IS_PAID ? 0 : within(rest)));
  return { ...card, AMOUNT_MINUTES: Math.floor((end - start - unpaid) / MINUTE) };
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
    throw new Refusal("TIME_CARD_ACTIVE", undefined, { extra });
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
  const { office, location, tell } = call;
  if (runningBreak(open)) throw new Refusal("OPEN_BREAK");
  if (open.DELIVERY) throw new Refusal("DELIVERY_DRIVER_ACTIVE");
  if (time < open.DATE_START) throw new Refusal("DATE_INVALID");
  const waitsForPayout = settingsOf(office, location.ID).REQUIRE_TIME_CARD_BLESSINGS === "1";
  const DATE_END = Math.min(time, open.DATE_START + DAY);
  const card = withMinutes({ ...open, DATE_END, DATE_BLESSED: waitsForPayout ? null : time, URL_OUT: photoOf(call) });
  tell("EMPLOYEE_CLOCK_OUT", office.timesheets.put(card));
  return card;
}

const photoOf = ({ body }: Call) => (typeof body.URL === "string" ? body.URL : null);

/** Keeps a break that has ended or was corrected, and answers with its card. */
export function saveBreak({ office, tell }: Call, card: OfficeCard, rest: Break): OfficeCard {
  tell("BREAK_END", rest);
  const BREAKS = card.BREAKS.map((held) => (held.ID === rest.ID ? rest : held));
  return office.timesheets.put(withMinutes({ ...card, BREAKS }));
}

/** A tip goes to the card of whoever took it, while that is open. Less than 0 takes one back. */
export function bookTip(office: Office, employee: number | null | undefined, amount: Cents): void {
  const card = amount ? openCardOf(office, employee) : null;
  if (card) office.timesheets.put({ ...card, AMOUNT_TIPS: card.AMOUNT_TIPS + amount });
}
