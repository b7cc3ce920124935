import { type Cents, DAY, HOUR, type Time } from "@/records/common";
import type { LaborPeriod, LaborVsSales } from "@/records/reports";
import { readShopTime, shopTime } from "../office/shopTime";
import { unpaidTime } from "../office/staff";
import { spread, sum } from "../office/sum";
import { groupBy } from "./group";
import { type Entry, readLedger, salesFigures } from "./ledger";
import { cardsAt, type WorkedCard } from "./pay";
import { covers, type Scope } from "./scope";

/** By hour within a day, else by day. A period without work and without sales is left out. */
export function laborVsSales(scope: Scope): LaborVsSales {
  const isOneDay = scope.end - scope.start <= DAY + HOUR; // the day on which the clocks go back is longer
  const [length, pattern] = isOneDay ? [HOUR, "h A"] : [DAY, "ddd M/D"];
  const periodOf = (time: Time, location: number) => Math.floor(shopTime(time, location) / length) * length;
  const entries = readLedger(scope);
  const costs = cardsAt(scope)
    .flatMap(costsOf)
    .filter(({ time }) => covers(scope, time));
  const salesIn = groupBy(entries, ({ time, location }) => periodOf(time, location));
  const costsIn = groupBy(costs, ({ time, location }) => periodOf(time, location));
  const starts = [...new Set([...salesIn.keys(), ...costsIn.keys()])].sort((a, b) => a - b);
  return {
    breakdown: starts
      .map((start) => compare(readShopTime(start).format(pattern), costsIn.get(start), salesIn.get(start)))
      .filter(({ laborCost, grossSales }) => laborCost || grossSales),
    totals: compare("Total", costs, entries),
  };
}

/** A card's pay, laid over the hours in which it was worked for: unpaid breaks cost nothing. */
function costsOf({ DATE_START, until, AMOUNT_PAYED, BREAKS, LOCATION_ID }: WorkedCard) {
  const starts: Time[] = [];
  for (let at = DATE_START; at < until || !starts.length; at = Math.floor(at / HOUR + 1) * HOUR) starts.push(at);
  const worked = starts.map((start, at) => {
    const end = starts[at + 1] ?? until;
    return end - start - unpaidTime({ BREAKS }, start, end);
  });
  return spread(AMOUNT_PAYED, worked).map((cost, at) => ({ time: starts[at]!, location: LOCATION_ID, cost }));
}

function compare(label: string, costs: { cost: Cents }[] = [], entries: Entry[] = []): LaborPeriod {
  const laborCost = sum(costs, ({ cost }) => cost);
  const grossSales = salesFigures(entries).GROSS_SALES;
  return { label, laborCost, grossSales, laborVsSalesPercentage: grossSales && laborCost / grossSales };
}
