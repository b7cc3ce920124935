/*
 * Shows discounts in two tabs fed by one reply: totals by discount name, and a log of single uses.
 * The tab id picks both the rows and the columns, so the two choices must stay in step. The log's
 * records go to the table as they are, and its columns work out name, type and amount from each
 * use.
 */
import type { DiscountSummary, DiscountUse } from "@/records/reports";
import { bold, date, money, plain, showing } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

export const DiscountReport = (page: PageProps) => (
  <ReportPage<DiscountSummary>
    {...page}
    title="Discounts"
    url="report/discounts"
    tabs={TABS}
    formatData={({ BREAKDOWN, TOTALS, LOG }, tab) =>
      tab === "summary" ? [...(BREAKDOWN ?? []), { ...TOTALS, NAME: "Total", ...bold }] : (LOG ?? [])
    }
    formatColumns={(_, tab) => (tab === "summary" ? SUMMARY : LOG)}
  />
);

/**
 * The id "summary" is compared literally when rows and columns are chosen. Any other id gets the
 * log.
 */
const TABS = [
  { id: "summary", label: "Summary" },
  { id: "log", label: "Log" },
];

const SUMMARY = [
  plain("Discount Name", "NAME", 200),
  plain("Quantity Used", "COUNT"),
  money("Total Discount", "AMOUNT_DISCOUNT"),
];

/**
 * The amount depends on the kind of use: a line item shows AMOUNT_DISCOUNT, others
 * AMOUNT_ADJUSTED, or AMOUNT where the adjusted one is 0 or missing.
 */
const LOG = [
  showing(plain("Discount Name", "NAME", 210), nameOf),
  showing(plain("Type", "IS_TICKET_DISCOUNT"), typeOf),
  date("Date Used", "DATE_PAYED"),
  plain("Platform", "PLATFORM"),
  showing(money("Discount Amount", "AMOUNT_ADJUSTED"), (use: DiscountUse) =>
    use.IS_LINE_ITEM ? use.AMOUNT_DISCOUNT : use.AMOUNT_ADJUSTED || use.AMOUNT,
  ),
];

/**
 * The order matters: a name wins over everything, then a promotion's name. A known discount
 * without a name gives a dash, and only a use with neither id counts as custom.
 */
function nameOf({ NAME, NOTES, DISCOUNT_ID, PROMOTION_ID, PROMOTION_NAME }: DiscountUse) {
  if (NAME) return NAME;
  if (PROMOTION_ID) return PROMOTION_NAME;
  if (DISCOUNT_ID) return "-";
  return NOTES ? `Custom Discount (${NOTES})` : "Custom Discount";
}

/**
 * The line item test comes first, so one that also has a PROMOTION_ID still reads "Discount".
 */
function typeOf({ IS_LINE_ITEM, PROMOTION_ID, IS_TICKET_DISCOUNT }: DiscountUse) {
  if (IS_LINE_ITEM) return "Discount";
  if (PROMOTION_ID) return "Promotion";
  return IS_TICKET_DISCOUNT ? "Ticket Discount" : "Product Discount";
}
