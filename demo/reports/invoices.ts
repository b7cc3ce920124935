// The invoices that house accounts were sent, and the tickets that are invoices themselves. They count by their date.
import type { Time } from "@/records/common";
import type { Contact, InvoiceFigures, InvoiceFilters, Invoices } from "@/records/reports";
import type { TicketRecord } from "@/records/tickets";
import type { OfficeAccount } from "../office/billing";
import type { Office } from "../office/office";
import { groupsOf, totalsOf } from "./group";
import { entriesOf, kindOf, salesFigures } from "./ledger";
import { covers, locationName, passes, type Scope } from "./scope";

interface Bill {
  contact: Contact;
  location: number;
  tickets: TicketRecord[];
  INVOICE_NUMBER: number;
  DATE_CREATED: Time;
  PAID_DATE: Time | null;
}

const statusOf = ({ PAID_DATE }: Bill) => (PAID_DATE == null ? "OPEN" : "PAID");

export function invoiceFilters(office: Office, locations: number[]): InvoiceFilters {
  const contacts = groupsOf(billsAt(office, locations), ({ contact }) => contact.ID).map(([{ contact }]) => contact);
  return { statuses: [{ STATUS: "OPEN" }, { STATUS: "PAID" }], contacts };
}

export function invoices(scope: Scope, statuses: unknown[], contacts: unknown[]): Invoices {
  const bills = billsAt(scope.office, scope.locations)
    .filter((bill) => covers(scope, bill.DATE_CREATED))
    .filter((bill) => passes(statuses, statusOf(bill)) && passes(contacts, bill.contact.ID))
    .sort((a, b) => a.DATE_CREATED - b.DATE_CREATED);
  const invoices = bills.map(({ contact: { ID, ...name }, location, tickets, ...bill }) => ({
    ...bill,
    ...name,
    LOCATION_NAME: locationName(location),
    ...figuresOf(tickets),
  }));
  return { invoices, totals: totalsOf(invoices, Object.keys(figuresOf([])) as (keyof InvoiceFigures)[]) };
}

const billsAt = (office: Office, locations: number[]): Bill[] =>
  [
    ...office.billings.list().flatMap((account) => billsOf(office, account)),
    ...office.tickets.filter(({ TYPE }) => TYPE === "INVOICE").map(asBill),
  ].filter(({ location }) => locations.includes(location));

const business = (ID: Contact["ID"], FIRST_NAME: string): Contact => ({ ID, FIRST_NAME, LAST_NAME: null });

const asBill = (ticket: TicketRecord): Bill => ({
  contact: business(ticket.NAME, ticket.NAME),
  location: ticket.LOCATION_ID!,
  tickets: [ticket],
  INVOICE_NUMBER: ticket.TICKET_NUMBER,
  DATE_CREATED: ticket.DATE_CREATED,
  PAID_DATE: ticket.PAYMENT_INTENT.DATE_PAYED,
});

/** Above the tickets' own numbers. */
const FIRST_NUMBER = 90_000;

/** One is paid once the account owes none of its tickets any more. */
const billsOf = (office: Office, account: OfficeAccount): Bill[] =>
  account.INVOICES.map(({ ID, DATE_CREATED, LOCATION_ID, TICKET_IDS = [] }) => {
    const isBilled = ({ TICKET_ID }: { TICKET_ID: number }) => TICKET_IDS.includes(TICKET_ID);
    const paid = office.payoffs.filter(({ CHARGES }) => CHARGES.some(isBilled)).map((payoff) => payoff.DATE_CREATED);
    return {
      contact: business(account.ID, account.NAME),
      location: LOCATION_ID,
      tickets: TICKET_IDS.flatMap((id) => office.tickets.get(id) ?? []),
      INVOICE_NUMBER: FIRST_NUMBER + ID,
      DATE_CREATED,
      PAID_DATE: account.CHARGES.some(isBilled) ? null : Math.max(DATE_CREATED, ...paid),
    };
  });

function figuresOf(tickets: TicketRecord[]): InvoiceFigures {
  const entries = tickets.flatMap(entriesOf);
  const all = salesFigures(entries);
  const taxed = entries.filter(({ line, TAXES }) => line && TAXES && kindOf(line) === "PRODUCT_SALES");
  const goods = all.PRODUCT_SALES + all.GIFT_CARDS;
  const TAXABLE_SALES = salesFigures(taxed).PRODUCT_SALES;
  return {
    TAXABLE_SALES,
    UNTAXABLE_SALES: goods - TAXABLE_SALES,
    AMOUNT_DISCOUNT: all.DISCOUNTS,
    NET_SALES: goods - all.DISCOUNTS,
    AMOUNT_TIP: all.TIPS,
    AMOUNT_FEES: all.GROSS_SALES - all.PRODUCT_SALES + all.FEES_COLLECTED,
    AMOUNT_TAX: all.TAXES,
    REFUNDS: all.REFUNDS,
    AMOUNT_PROCESSING: all.PROCESSING_FEES,
    TOTAL: all.NET_TOTAL,
  };
}
