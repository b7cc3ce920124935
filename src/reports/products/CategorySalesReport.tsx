/*
 * Shows sales by category, closed by a total row, in the shared ReportPage frame. The total is the
 * reply's own TOTALS laid out as one more row, so nothing is added up here. Audit mode only swaps
 * the money columns; the request and the rows stay the same.
 */
import type { CategorySales } from "@/records/reports";
import { deduction, money, plain, subtotal } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

/**
 * CATEGORY_NAME comes after the spread so that Total wins over a name within TOTALS. A reply
 * without LINE_ITEM_RECORDS still gives the total row.
 */
export const CategorySalesReport = (page: PageProps) => (
  <ReportPage<CategorySales>
    {...page}
    title="Category Sales"
    url="report/categorysales"
    isLocationSelection
    formatData={({ LINE_ITEM_RECORDS, TOTALS }) => [
      ...(LINE_ITEM_RECORDS ?? []),
      { ...TOTALS, CATEGORY_NAME: "Total" },
    ]}
    formatColumns={() => [
      plain("Category Name", "CATEGORY_NAME", 200),
      plain("Quantity Sold", "ORDER_COUNT"),
      ...(page.reporting.isAuditMode ? AUDIT_COLUMNS : COLUMNS),
    ]}
  />
);

/**
 * Declared below its use, which works because formatColumns runs only after the module has loaded.
 */
const COLUMNS = [
  subtotal("Gross Sales", "GROSS_SALES"),
  deduction("(Refunds)", "REFUNDS"),
  deduction("(Item Discounts)", "DISCOUNTS"),
  subtotal("Net Sales", "NET_SALES"),
  money("Tax", "TAXES"),
  subtotal("Total Collected", "TOTAL_COLLECTED"),
  subtotal("Net Payment", "NET_TOTAL"),
];

/** Those of the products too. */
export const AUDIT_COLUMNS = [
  subtotal("Gross Sales", "GROSS_SALES"),
  deduction("(Refunds)", "REFUNDS"),
  deduction("(Discounts)", "DISCOUNTS"),
  subtotal("Net Sales", "NET_SALES"),
  money("Tax", "TAXES"),
];
