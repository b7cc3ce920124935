// What a time card earns: its minutes at the role's rate, and more for those that are overtime.
import { DAY, MINUTE, type Time } from "@/records/common";
import { type OvertimeRules, STATE_OVERTIME_RULES } from "@/records/overtime";
import type { Pay } from "@/records/reports";
import { findLocation } from "../call";
import type { Office } from "../office/office";
import { settingsOf } from "../office/settings";
import { shopDay, shopTime } from "../office/shopTime";
import { type OfficeCard, withMinutes } from "../office/staff";
import { sum } from "../office/sum";
import { groupsOf } from "./group";
import { covers, type Scope } from "./scope";

/** An open one has its minutes `until` now. */
export type WorkedCard = OfficeCard & Pay & { until: Time };

/** A card counts whole, at its start. */
export const workedCards = (scope: Scope): WorkedCard[] =>
  cardsAt(scope).filter(({ DATE_START }) => covers(scope, DATE_START));

/** All cards of the scope's locations. What is overtime follows from all of its week, also at other ones. */
export function cardsAt({ office, locations }: Scope): WorkedCard[] {
  const cards = office.timesheets.list().sort((a, b) => a.DATE_START - b.DATE_START);
  return groupsOf(cards, (card) => `${card.EMPLOYEE_ID} ${workWeekOf(card.DATE_START, card.LOCATION_ID)}`)
    .flatMap((week) => payWeek(office, week))
    .filter(({ LOCATION_ID }) => locations.includes(LOCATION_ID));
}

export const WEEK = 7 * DAY;
const A_SUNDAY = Date.UTC(2024, 0, 7);

/** The Sunday on which the location's work week began, as a midnight of UTC. */
export const workWeekOf = (time: Time, location: number): Time => periodOf(shopTime(time, location), WEEK);

/** When the day, week or pay period of that `shopTime` began. */
export const periodOf = (shown: Time, length: Time): Time =>
  A_SUNDAY + Math.floor((shown - A_SUNDAY) / length) * length;

function payWeek(office: Office, cards: OfficeCard[]): WorkedCard[] {
  const worked: (WorkedCard & { day: Time })[] = [];
  for (const card of cards) {
    const until = card.DATE_END ?? Math.max(Math.min(Date.now(), card.DATE_START + DAY), card.DATE_START + MINUTE - 1);
    const { AMOUNT_MINUTES } = withMinutes({ ...card, DATE_END: until });
    const timed = { ...card, AMOUNT_MINUTES, until, day: shopDay(card.DATE_START, card.LOCATION_ID) };
    worked.push({ ...timed, ...payCard(timed, worked, rulesAt(office, card.LOCATION_ID)) });
  }
  return worked;
}

const rulesAt = (office: Office, location: number): OvertimeRules =>
  settingsOf(office, location).TIME_CARDS_CALCULATE_OVERTIME === "1"
    ? (STATE_OVERTIME_RULES[findLocation(location)?.STATE ?? ""] ?? { WEEKLY: true })
    : {};

/** `before`: the employee's earlier cards of the same week. */
export function payCard(
  { day, AMOUNT_MINUTES: minutes, RATE }: { day: Time } & Pick<OfficeCard, "AMOUNT_MINUTES" | "RATE">,
  before: (Pay & { day: Time } & Pick<OfficeCard, "AMOUNT_MINUTES">)[],
  rules: OvertimeRules,
): Pay {
  const today = sum(before, (card) => (card.day === day ? card.AMOUNT_MINUTES : 0));
  const thisWeek = sum(before, (card) => card.AMOUNT_REGULAR_MINUTES);
  const isSeventhDay = rules.SEVENTH_DAY && new Set([day, ...before.map((card) => card.day)]).size >= 7;
  /** Its minutes that still fit below so many hours. */
  const below = (hours: number, used: number) => Math.min(Math.max(hours * 60 - used, 0), minutes);

  const double = rules.DAILY_DOUBLE ? minutes - below(isSeventhDay ? 8 : 12, today) : 0;
  const limits = [rules.DAILY ? below(8, today) : minutes, rules.WEEKLY ? below(40, thisWeek) : minutes];
  const regular = isSeventhDay ? 0 : Math.min(...limits);
  const overtime = minutes - regular - double;
  const earned = (time: number, factor: number) => Math.round((time * RATE * factor) / 60);
  return {
    AMOUNT_REGULAR_MINUTES: regular,
    AMOUNT_OVERTIME_MINUTES: overtime,
    AMOUNT_DOUBLE_OVERTIME_MINUTES: double,
    AMOUNT_REGULAR_GROSS: earned(regular, 1),
    AMOUNT_OVERTIME_GROSS: earned(overtime, 1.5),
    AMOUNT_DOUBLE_OVERTIME_GROSS: earned(double, 2),
    AMOUNT_PAYED: earned(regular, 1) + earned(overtime, 1.5) + earned(double, 2),
  };
}
