// The short lists of a house account: the five latest entries of each.
import { Nothing } from "@/orders/ticketView/Section";
import type { BillingAccount, BillingInvoice, BillingPayment } from "@/records/customers";
import type { TicketRecord } from "@/records/tickets";
import { ColumnHeads, ColumnRow, NoRows } from "@/ui/table/Columns";
import { shownMoment } from "@/values/dates";
import { toDollars } from "@/values/money";
import { getFormattedPhone } from "@/values/phone";
import { RowLink } from "../cardParts";

/**
 * Relies on the entries coming oldest first: of 1 to 7 it gives 7, 6, 5, 4, 3, and of fewer than
 * five it gives them all. `slice` makes a copy, so `reverse` leaves the account's own array in its
 * order.
 */
const latest = <Entry,>(entries: Entry[]) => entries.slice(-5).reverse();
const dateOf = ({ DATE_CREATED }: { DATE_CREATED: number }) => shownMoment(DATE_CREATED);

/** Room for an email address on one line. */
const ADDRESSES = 270;

/**
 * Missing, null and empty entries all count as an empty list.
 */
interface ListProps<Entry> {
  entries?: Entry[] | null;
  onView: (entry: Entry) => void;
}

export function Tickets({ entries, onView }: ListProps<TicketRecord>) {
  if (!entries?.length) return <Nothing>no pending tickets</Nothing>;
  return (
    <>
      <ColumnHeads cells={["Date", "Ticket Total", "Type", "Action"]} />
      {latest(entries).map((ticket) => (
        <ColumnRow
          key={ticket.ID}
          cells={[
            dateOf(ticket),
            toDollars(ticket.PAYMENT_INTENT.TOTAL, true),
            "Payment",
            <RowLink key="view">View Ticket</RowLink>,
          ]}
          onPress={() => onView(ticket)}
        />
      ))}
    </>
  );
}

export function Payments({ entries, onView }: ListProps<BillingPayment>) {
  if (!entries?.length) return <Nothing>no payments</Nothing>;
  return (
    <>
      <ColumnHeads cells={["Date", "Ticket Amount", "Payment Method", "Action"]} />
      {latest(entries).map((payment) => (
        <ColumnRow
          key={payment.ID}
          cells={[
            dateOf(payment),
            toDollars(payment.TOTAL, true),
            "Payment",
            <RowLink key="view">View Payment</RowLink>,
          ]}
          onPress={() => onView(payment)}
        />
      ))}
    </>
  );
}

/**
 * Unlike the two lists above, this one keeps its column heads when it is empty, hence the fallback
 * to an empty array. An invoice that has a phone is shown as a text, even if it has an address
 * too.
 */
export const Invoices = ({ entries }: Pick<ListProps<BillingInvoice>, "entries">) => (
  <>
    <ColumnHeads cells={["Date", "Method", "Details"]} lastWidth={ADDRESSES} />
    {!entries?.length && <NoRows>no invoices</NoRows>}
    {latest(entries ?? []).map(({ ID, PHONE, EMAIL, ...invoice }) => (
      <ColumnRow
        key={ID}
        lastWidth={ADDRESSES}
        cells={[dateOf(invoice), PHONE ? "Text" : "Email", PHONE ? getFormattedPhone(String(PHONE)) : (EMAIL ?? "")]}
      />
    ))}
  </>
);

/** Whether an invoice has gone out since the last payment. */
export function isUpToDate({ PAYMENTS, INVOICES }: BillingAccount): boolean {
  // The highest `ID` counts as the latest, whatever order the lists come in. Sorting works on
  // copies, and an empty list leaves `undefined`.
  const [payment, invoice] = [PAYMENTS, INVOICES].map((entries) => [...(entries ?? [])].sort((a, b) => b.ID - a.ID)[0]);
  // False without a payment or without an invoice. A payment at 100 and an invoice at 200 give
  // true; two equal times give false.
  return !!payment && !!invoice && payment.DATE_CREATED < invoice.DATE_CREATED;
}
