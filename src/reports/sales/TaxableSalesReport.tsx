/*
 * Shows the taxable and non-taxable sales of the range as a single row. The reply itself is that
 * row: its fields are spread first, and the label and the third party figure are set after it, so
 * they win over fields of the same name. The footer is turned off, as the only row is not a sum of
 * others above it.
 */
import type { TaxableSales } from "@/records/reports";
import { money, plain } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

export const TaxableSalesReport = (page: PageProps) => (
  <ReportPage<TaxableSales>
    {...page}
    title="Taxable Sales"
    url="report/taxable"
    isLocationSelection
    tableProps={{ isFooterIncluded: false }}
    formatData={(reply) => [{ ...reply, TYPE: "Total", THIRD_PARTY_SALES: 0 }]}
    formatColumns={() => [
      plain("", "TYPE"),
      money("Net Sales", "NET_SALES"),
      money("Taxable Sales", "TAXABLE"),
      money("Non-Taxable Sales", "NON_TAXABLE"),
      money("Third Party Sales", "THIRD_PARTY_SALES"),
      money("Tax Collected", "TAXES"),
    ]}
  />
);
