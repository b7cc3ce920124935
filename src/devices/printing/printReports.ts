// The two reports on paper. Both go to every printer of this device, and resolve once their jobs are started.

import { officeTime } from "@/backoffice/officeTime";
import { fetchReport } from "@/backoffice/reports";
import type { Cents } from "@/records/common";
import type { DiscountSummary, SalesSummary } from "@/records/reports";
import type { CashDrawer } from "@/records/staff";
import { getStore } from "@/running";
import { dayjs } from "@/values/dates";
import { composeCashReport } from "./cashReport";
import { composeDailySummary } from "./dailySummary";
import { startOnEach } from "./printJob";
import type { Slip } from "./Slip";

/** Prints today's sales. Fails, and prints nothing, when the back office doesn't tell them. */
export async function printDailySalesSummary(): Promise<void> {
  const { location } = getStore()!.getState().shop;
  const day = {
    START_EPOCH: dayjs(officeTime()).startOf("day").valueOf(),
    END_EPOCH: dayjs(officeTime()).endOf("day").valueOf(),
  };
  const sales = await fetchReport<SalesSummary>("report/salessummary", {
    LOCATION_ID_ARRAY: location ? [location.ID] : [],
    EXECUTE_REPORTS: ["TIMESPAN"],
    POPULATE_MISSING_DATES: true,
    ...day,
  });
  const discounts = await fetchReport<DiscountSummary>("report/discounts", day);
  printEverywhere(composeDailySummary(day, sales ?? {}, discounts ?? {}, location), "the daily summary");
}

/** Prints the end-of-day report of a closed drawer. */
export async function printEODReport(
  drawer: CashDrawer,
  paidInOut: Cents,
  cashSales: Cents,
  expected: Cents | null,
): Promise<void> {
  const { location } = getStore()!.getState().shop;
  printEverywhere(composeCashReport(drawer, { paidInOut, cashSales, expected }, location), "the cash report");
}

function printEverywhere(slip: Slip, what: string) {
  const { hardware, receipt, shop } = getStore()!.getState();
  const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === shop.device?.ID;
  startOnEach([...hardware.printers, ...receipt.printers].filter(isOwn), slip, what);
}
