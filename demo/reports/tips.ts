// Whose the tips are. Nobody writes that down: it follows from the sales and the time cards, so that a card has the same
// tips in every report and in its payout, also when one of them is corrected later.
import { type Cents, DAY, type Time } from "@/records/common";
import { TIP_CALCULATION_METHODS, type TipMethod } from "@/records/reports";
import type { Office } from "../office/office";
import type { OfficePayment } from "../office/payments";
import { settingsOf } from "../office/settings";
import { businessDay, shopTime } from "../office/shopTime";
import { spread, sum } from "../office/sum";
import { groupsOf } from "./group";
import { type Entry, readLedger } from "./ledger";
import { cardsAt, periodOf, WEEK, type WorkedCard } from "./pay";
import type { Scope } from "./scope";

/** The one that a location has chosen for its reports and payouts. */
export const tipMethodOf = (office: Office, location: number): TipMethod =>
  TIP_CALCULATION_METHODS.find(({ id }) => id === settingsOf(office, location).TIP_CALCULATION_METHOD)?.id ??
  "TRANSACTION";

/** What each time card of these locations has earned, by its `ID`. */
export function tipsByCard({ office, locations }: Pick<Scope, "office" | "locations">, method: TipMethod) {
  const always = { office, locations, start: 0, end: Number.MAX_SAFE_INTEGER };
  // A card belongs to the day on which it began, also a baker's from three in the morning on.
  const began = ({ DATE_START, LOCATION_ID }: WorkedCard) =>
    periodOf(shopTime(DATE_START, LOCATION_ID), PERIODS[method]);
  const cards = cardsAt(always)
    .map((card) => ({ ...card, period: began(card) }))
    .sort((a, b) => a.DATE_START - b.DATE_START);
  const tipped = readLedger(always).filter(({ TIPS }) => TIPS);
  const shares = tipped.map(({ TIPS, ...entry }) => ({ TIPS, takers: takersOf(entry, cards, method) }));
  const tips = new Map<number, Cents>();
  for (const pool of groupsOf(shares, ({ takers }) => takers.map(({ ID }) => ID).join())) {
    const [{ takers }] = pool;
    const weights = takers.map(({ AMOUNT_MINUTES }) => (method === "TRANSACTION" ? 1 : AMOUNT_MINUTES || 1));
    const amount = sum(pool, ({ TIPS }) => TIPS);
    for (const [at, share] of spread(amount, weights).entries()) {
      tips.set(takers[at]!.ID, (tips.get(takers[at]!.ID) ?? 0) + share);
    }
  }
  return tips;
}

type Card = WorkedCard & { period: Time };

const PERIODS: Record<TipMethod, Time> = { TRANSACTION: DAY, DAILY: DAY, WEEKLY: WEEK, PAY_PERIOD: 2 * WEEK };

/**
 * A delivery's tip is its driver's. Any other goes evenly to those who were clocked in at the sale, or by their minutes to
 * those who worked in its period; where nobody did, to the staff of the last one before it.
 */
function takersOf(entry: Entry, cards: Card[], method: TipMethod): Card[] {
  const { location, payoff, ticket } = entry;
  const staff = cards.filter(({ LOCATION_ID }) => LOCATION_ID === location);
  const onShift = (at: Time) => staff.filter(({ DATE_START, until }) => DATE_START <= at && at <= until);
  const time = earnedAt(entry);
  const drive = payoff ? null : ticket.DELIVERY;
  const driver = onShift(drive?.DATE_DELIVERED ?? time).find(({ EMPLOYEE_ID }) => EMPLOYEE_ID === drive?.EMPLOYEE_ID);
  if (driver) return [driver];

  const there = method === "TRANSACTION" ? onShift(time) : [];
  if (there.length) return there;
  const wanted = periodOf(businessDay(time, location), PERIODS[method]);
  const last = staff.findLast(({ period }) => period <= wanted) ?? staff[0];
  return staff.filter(({ period }) => period === last!.period);
}

/** When the customer was served: a refund takes the tip from whoever had it, and that of a held card may come a day later. */
function earnedAt({ time, line, ticket }: Entry): Time {
  const paid = line?.DATE_PAYED ?? time;
  const payments: OfficePayment[] = ticket.PAYMENT_INTENT.PAYMENTS;
  return payments.find(({ LATE_TIP, DATE_CAPTURED }) => LATE_TIP && DATE_CAPTURED === paid)?.DATE_CREATED ?? paid;
}
