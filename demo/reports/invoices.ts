// The invoices that house accounts were sent, and the tickets that are invoices themselves. They count by their date.
import type { Cents, Time } from "@/records/common";
import type { Contact, InvoiceFigures, InvoiceFilters, Invoices } from "@/records/reports";
import type { Payment, TicketRecord } from "@/records/tickets";
import type { OfficeAccount } from "../office/billing";
import type { Office } from "../office/office";
import { cost } from "../office/payments";
import { spread, sum } from "../office/sum";
import { groupsOf, totalsOf } from "./group";
import { entriesOf, kindOf, salesFigures } from "./ledger";
import { covers, locationName, passes, type Scope } from "./scope";

interface Bill {
  contact: Contact;
  location: number;
  tickets: TicketRecord[];
  /** Whether this payment is what it asks for. */
  isBilled: (payment: Payment) => boolean;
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
  const invoices = bills.map(({ contact: { ID, ...name }, location, tickets, isBilled, ...bill }) => ({
    ...bill,
    ...name,
    LOCATION_NAME: locationName(location),
    ...totalsOf(
      tickets.map((ticket) => figuresOf(scope.office, ticket, isBilled)),
      FIGURES,
    ),
  }));
  return { invoices, totals: totalsOf(invoices, FIGURES) };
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
  isBilled: () => true,
  INVOICE_NUMBER: ticket.TICKET_NUMBER,
  DATE_CREATED: ticket.DATE_CREATED,
  PAID_DATE: ticket.PAYMENT_INTENT.DATE_PAYED,
});

/** Above the tickets' own numbers. */
const FIRST_NUMBER = 90_000;

/** One is paid once the account owes none of its tickets any more. */
const billsOf = (office: Office, account: OfficeAccount): Bill[] =>
  account.INVOICES.filter(({ TICKET_IDS }) => TICKET_IDS.length).map(
    ({ ID, DATE_CREATED, LOCATION_ID, TICKET_IDS }) => {
      const isOnIt = ({ TICKET_ID }: { TICKET_ID: number }) => TICKET_IDS.includes(TICKET_ID);
      const owed = account.CHARGES.filter(({ AMOUNT }) => AMOUNT > 0); // what was refunded since is a credit
      const paid = office.payoffs.filter(({ CHARGES }) => CHARGES.some(isOnIt)).map((payoff) => payoff.DATE_CREATED);
      return {
        contact: business(account.ID, account.NAME),
        location: LOCATION_ID,
        tickets: TICKET_IDS.flatMap((id) => office.tickets.get(id) ?? []),
        isBilled: ({ TYPE, CONTENT }) => TYPE === "BILLING" && Number(CONTENT) === account.ID,
        INVOICE_NUMBER: FIRST_NUMBER + ID,
        DATE_CREATED,
        PAID_DATE: owed.some(isOnIt) ? null : Math.max(DATE_CREATED, ...paid),
      };
    },
  );

const FIGURES = [
  "TAXABLE_SALES",
  "UNTAXABLE_SALES",
  "AMOUNT_DISCOUNT",
  "NET_SALES",
  "AMOUNT_TIP",
  "AMOUNT_FEES",
  "AMOUNT_TAX",
  "REFUNDS",
  "AMOUNT_PROCESSING",
  "TOTAL",
] as const satisfies (keyof InvoiceFigures)[];

/** Of what was paid another way, nothing is billed: each figure has the same share in the rest. */
function figuresOf(office: Office, ticket: TicketRecord, isBilled: Bill["isBilled"]): InvoiceFigures {
  const sold = entriesOf(office, ticket).filter(({ line, COLLECTED }) => line && COLLECTED);
  const all = salesFigures(sold);
  const payments = ticket.PAYMENT_INTENT.PAYMENTS.filter(isBilled);
  const billed = payments.length ? sum(payments, ({ AMOUNT }) => AMOUNT) : all.TOTAL_COLLECTED;
  const shareOf = (cents: Cents) => (all.TOTAL_COLLECTED ? Math.round((cents * billed) / all.TOTAL_COLLECTED) : 0);

  const taxed = sold.filter(({ line }) => line!.AMOUNT_TAX && kindOf(line!) === "PRODUCT_SALES");
  const net = all.PRODUCT_SALES + all.GIFT_CARDS - all.DISCOUNTS;
  const fees = all.GROSS_SALES - all.PRODUCT_SALES + all.FEES_COLLECTED;
  const [NET_SALES, AMOUNT_TIP, AMOUNT_FEES, AMOUNT_TAX] = spread(billed, [net, all.TIPS, fees, all.TAXES]);
  const TAXABLE_SALES = shareOf(salesFigures(taxed).PRODUCT_SALES);
  const AMOUNT_DISCOUNT = shareOf(all.DISCOUNTS);
  const REFUNDS = sum(payments, ({ AMOUNT_REFUNDED }) => AMOUNT_REFUNDED);
  const AMOUNT_PROCESSING = sum(payments, cost);
  return {
    ...{ TAXABLE_SALES, AMOUNT_DISCOUNT, REFUNDS, AMOUNT_PROCESSING },
    UNTAXABLE_SALES: NET_SALES! + AMOUNT_DISCOUNT - TAXABLE_SALES,
    ...{ NET_SALES: NET_SALES!, AMOUNT_TIP: AMOUNT_TIP!, AMOUNT_FEES: AMOUNT_FEES!, AMOUNT_TAX: AMOUNT_TAX! },
    TOTAL: billed - REFUNDS - AMOUNT_PROCESSING,
  };
}
