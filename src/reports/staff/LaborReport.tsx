/*
 * Sets labor cost against sales, one row for each entry of the breakdown in the reply's order,
 * with the totals in bold at the end. The percentage is taken from the reply and not worked out
 * here.
 */
import type { LaborVsSales } from "@/records/reports";
import { bold, money, percentage, plain } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

export const LaborReport = (page: PageProps) => (
  <ReportPage<LaborVsSales>
    {...page}
    title="Labor vs Sales"
    url="report/laborvssales"
    formatData={({ breakdown, totals }) => [...(breakdown ?? []), { ...totals, ...bold }]}
    formatColumns={() => [
      plain("Date", "label", 100),
      money("Labor Cost", "laborCost"),
      money("Sales", "grossSales"),
      percentage("Percentage", "laborVsSalesPercentage"),
    ]}
  />
);
