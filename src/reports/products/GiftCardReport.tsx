/*
 * Shows gift card sales as a single row, from one of two endpoints depending on audit mode. Out of
 * it, the totals of the card types are picked from the product sales reply and added up; in it,
 * the first record of the reply fills the row.
 */
import { LINE_FIGURES, type ProductSales } from "@/records/reports";
import { addUp, deduction, money, plain } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

const TYPE = "Gift Card Sales";
const CARD_TYPES = ["PHYSICAL_GIFT_CARD", "E_GIFT_CARD", "GIFT_CARD"];

/** One row for all kinds of card. In audit mode it is another report, with a frame of its own. */
export function GiftCardReport(page: PageProps) {
  // The only row is the figure itself and not a total below others, so the table gets no footer.
  const tableProps = { isFooterIncluded: false, isFixedColumnHeader: false };
  const common = { ...page, title: TYPE, isLocationSelection: true, tableProps };
  // The key makes React mount a new frame when audit mode switches, which loads the other report.
  // Without it the same frame would stay, with the old reply under the new columns.
  return page.reporting.isAuditMode ? (
    <ReportPage<object[]>
      key="audit"
      {...common}
      url="report/giftcards"
      formatData={(reply) => [{ TYPE, ...reply[0] }]}
      formatColumns={() => AUDIT_COLUMNS}
    />
  ) : (
    <ReportPage<ProductSales>
      {...common}
      url="report/productsales"
      formatData={formatData}
      formatColumns={() => COLUMNS}
    />
  );
}

/**
 * A card type absent from the totals yields an empty array, which flatMap drops: with two of the
 * three types present, two records are added up.
 */
function formatData({ TOTALS_BY_TYPE }: ProductSales) {
  const cards = CARD_TYPES.flatMap((type) => TOTALS_BY_TYPE?.find((totals) => totals.TYPE === type) ?? []);
  return [{ TYPE, ...addUp(cards, LINE_FIGURES) }];
}

const COLUMNS = [
  plain("", "TYPE", 200),
  plain("Cards Sold", "ORDER_COUNT"),
  money("Card Sales", "GROSS_SALES"),
  deduction("(Discounts)", "DISCOUNTS"),
  money("Net Sales", "NET_SALES"),
  money("Tax", "TAXES"),
  money("Cards Total Collected", "TOTAL_COLLECTED"),
  deduction("(Refunds)", "REFUNDS"),
  money("Card Net Payment", "NET_TOTAL"),
];

const AUDIT_COLUMNS = [
  plain("", "TYPE", 200),
  plain("Quantity Sold", "ORDER_COUNT", 200),
  money("Gift Cards", "GIFT_CARDS", 200),
];
