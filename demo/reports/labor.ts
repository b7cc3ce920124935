import type { Cents, Time } from "@/records/common";
import type { LaborPeriod, LaborVsSales } from "@/records/reports";
import { dayjs } from "@/values/dates";
import { spread, sum } from "../office/sum";
import { groupBy } from "./group";
import { type Entry, readLedger, salesFigures } from "./ledger";
import { dayOf, type WorkedCard, workedCards } from "./pay";
import type { Scope } from "./scope";

type Unit = "hour" | "day";

/** By hour within a day, else by day. A period without work and without sales is left out. */
export function laborVsSales(scope: Scope): LaborVsSales {
  const [unit, pattern]: [Unit, string] =
    dayOf(scope.start) === dayOf(scope.end) ? ["hour", "h A"] : ["day", "ddd M/D"];
  const entries = readLedger(scope);
  const costs = workedCards(scope).flatMap((card) => costsOf(card, unit, scope.end));
  const salesIn = groupBy(entries, ({ time }) => +dayjs(time).startOf(unit));
  const costsIn = groupBy(costs, ({ start }) => start);
  const starts = [...new Set([...salesIn.keys(), ...costsIn.keys()])].sort((a, b) => a - b);
  return {
    breakdown: starts.map((start) => compare(dayjs(start).format(pattern), costsIn.get(start), salesIn.get(start))),
    totals: compare("Total", costs, entries),
  };
}

/** A card's pay, laid over the periods that it ran through. The last one also gets what lies beyond the range. */
function costsOf({ DATE_START, until, AMOUNT_PAYED }: WorkedCard, unit: Unit, end: Time) {
  const starts: Time[] = [];
  for (let at = dayjs(DATE_START).startOf(unit); +at <= Math.min(until, end); at = at.add(1, unit)) starts.push(+at);
  const weights = starts.map((start, at) => (starts[at + 1] ?? until) - Math.max(start, DATE_START));
  return spread(AMOUNT_PAYED, weights).map((cost, at) => ({ start: starts[at]!, cost }));
}

function compare(label: string, costs: { cost: Cents }[] = [], entries: Entry[] = []): LaborPeriod {
  const laborCost = sum(costs, ({ cost }) => cost);
  const grossSales = salesFigures(entries).GROSS_SALES;
  return { label, laborCost, grossSales, laborVsSalesPercentage: grossSales && laborCost / grossSales };
}
