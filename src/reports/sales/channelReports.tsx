// The sales by ticket type and by platform, which have the same columns.
import type { PlatformSales, TicketTypeSales } from "@/records/reports";
import { bold, deduction, money, part, plain, secondary, subtotal } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

/**
 * The records are copied before sorting, so the reply keeps its order. The total is added after
 * the sort, which keeps it last whatever its count.
 */
export const TicketTypeReport = (page: PageProps) => (
  <ReportPage<TicketTypeSales>
    {...page}
    title="Ticket Type Sales"
    url="report/ordertypesales"
    isLocationSelection
    formatData={({ ORDER_TYPE_RECORDS, TOTALS }) => [
      ...[...(ORDER_TYPE_RECORDS ?? [])].sort((a, b) => b.ORDER_COUNT - a.ORDER_COUNT),
      { ...TOTALS, ORDER_TYPE_NAME: "Total" },
    ]}
    formatColumns={() => [plain("Ticket Type", "ORDER_TYPE_NAME", 200), ...figureColumns(page)]}
  />
);

/**
 * The platforms' own rows can open into devices; platformRows builds both.
 */
export const PlatformReport = (page: PageProps) => (
  <ReportPage<PlatformSales>
    {...page}
    title="Platform Sales"
    url="report/platformsales"
    isLocationSelection
    formatData={platformRows}
    formatColumns={() => [plain("Platform", "PLATFORM", 200), ...figureColumns(page)]}
  />
);

/**
 * The keys are looked up in the reply's records and the values are shown. Since sorting is stable,
 * this order also decides between platforms with equal counts.
 */
const PLATFORMS = { KIOSK: "Kiosk", MOBILE: "Mobile App", POS: "Point of Sale", WEB: "Web", THIRD: "Third" };

function platformRows({ PLATFORM_SALES_RECORDS: records, DEVICE_SALES_RECORDS, TOTALS }: PlatformSales) {
  // A device's name goes under PLATFORM, so that it shows in the same first column as the platform
  // it is opened from.
  const devices = (DEVICE_SALES_RECORDS ?? []).map((record) => ({
    ...record,
    ID: record.DEVICE_ID,
    PLATFORM: record.DEVICE_NAME,
    ...secondary,
  }));
  // Every platform gets a row even without a record, except THIRD, which needs a NET_TOTAL other
  // than 0. A missing count sorts as 0: with 90 for POS, 40 for WEB and nothing for the rest, the
  // order is POS, WEB, KIOSK, MOBILE. Only POS opens into the devices.
  const rows = Object.entries(PLATFORMS)
    .map(([ID, PLATFORM]) => ({ ...records?.[ID], ID, PLATFORM, ...(ID === "POS" && { EXPAND_ROWS: () => devices }) }))
    .filter(({ ID, NET_TOTAL }) => ID !== "THIRD" || NET_TOTAL)
    .sort((a, b) => (b.PAYMENT_COUNT ?? 0) - (a.PAYMENT_COUNT ?? 0));
  // Added after the sort and the filter, so the total is always there and always last.
  return [...rows, { ...TOTALS, PLATFORM: "Total", ...bold }];
}

/**
 * Both reports share these columns, and only the middle ones change with audit mode.
 */
const figureColumns = ({ reporting }: PageProps) => [
  plain("Order Count", "PAYMENT_COUNT"),
  subtotal("Gross Sales", "GROSS_SALES"),
  ...(reporting.isAuditMode ? AUDIT : STANDARD),
  deduction("(Processing)", "PROCESSING_FEES"),
  subtotal("Net Total", "NET_TOTAL"),
];

/**
 * Refunds come after the total collected here, while the audit columns take them before net sales.
 */
const STANDARD = [
  deduction("(Discounts)", "DISCOUNTS"),
  subtotal("Net Sales", "NET_SALES"),
  money("Card Tips", "CARD_TIPS"),
  money("Fees", "FEES_COLLECTED"),
  money("Tax", "TAXES"),
  subtotal("Total Collected", "TOTAL_COLLECTED"),
  deduction("(Refunds)", "REFUNDS"),
];

/**
 * Gross sales are split into their parts here, and fees show as two of those parts instead of one
 * sum.
 */
const AUDIT = [
  part("Product Sales", "PRODUCT_SALES"),
  part("Service Fees", "SERVICE_FEES_COLLECTED"),
  part("Custom Fees", "CUSTOM_FEES_COLLECTED"),
  deduction("(Refunds)", "REFUNDS"),
  deduction("(Discounts)", "DISCOUNTS"),
  subtotal("Net Sales", "NET_SALES"),
  money("Card Tips", "CARD_TIPS"),
  money("Tax", "TAXES"),
  money("Gift Card Sales", "GIFT_CARDS"),
  money("Pass Processing Collected", "PASS_PROCESSING_COLLECTED"),
  subtotal("Total Sales", "NET_PAYMENT"),
];
