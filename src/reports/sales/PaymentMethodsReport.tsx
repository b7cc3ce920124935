/*
 * Shows what each payment method brought, taking rows and columns from the shared payment table
 * and asking for the parts of cards, gift cards and receivables too.
 */
import type { PaymentMethods } from "@/records/reports";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";
import { paymentColumns, paymentRows } from "./paymentTable";

export const PaymentMethodsReport = (page: PageProps) => (
  <ReportPage<PaymentMethods>
    {...page}
    title="Payment Methods"
    url="report/paymentmethods"
    isLocationSelection
    formatData={(reply) => paymentRows(reply, true)}
    formatColumns={() => paymentColumns("Payment Amount")}
  />
);
