// House accounts. What one owes is kept as its charges, a ticket each: its total can't come apart from them.
import type { Cents, Time } from "@/records/common";
import type { BillingAccount, BillingInvoice, BillingPayment, BillingPaymentDetail } from "@/records/customers";
import type { Payment, TicketRecord } from "@/records/tickets";
import { Refusal } from "../call";
import type { Tell } from "../counter/cardReader";
import { exampleBillingAccounts } from "../seed/billing";
import type { Database } from "./database";
import type { Office } from "./office";
import { sum } from "./sum";

/** What a ticket has put on an account. */
export interface Charge {
  TICKET_ID: number;
  AMOUNT: Cents;
}

interface OfficeInvoice extends BillingInvoice {
  /** Where it was sent from. */
  LOCATION_ID: number;
  /** Those that no earlier one has billed. None: it was sent again. */
  TICKET_IDS: number[];
}

export interface OfficeAccount extends Omit<BillingAccount, "TOTAL" | "TICKETS" | "PAYMENTS"> {
  INVOICES: OfficeInvoice[];
  /** Those not paid off yet. */
  CHARGES: Charge[];
  DATE_ARCHIVED?: Time;
}

export interface Payoff extends Omit<BillingPayment, "TICKETS"> {
  BILLING_ACCOUNT_ID: number;
  LOCATION_ID: number;
  PAYMENT: Payment;
  CHARGES: Charge[];
}

export const billingTables = (db: Database) => ({
  billings: db.table<OfficeAccount>("billings", exampleBillingAccounts),
  payoffs: db.table<Payoff>("payoffs", []),
});

/** By its `ID` or its `UNIQUE_ID`. An archived one is there no longer. */
export function findAccount(office: Office, id: number | string): OfficeAccount {
  const account = office.billings.get(Number(id)) ?? office.billings.find(({ UNIQUE_ID }) => UNIQUE_ID === id);
  if (!account || account.DATE_ARCHIVED) throw new Refusal("BILLING_ACCOUNT_INVALID", `No such house account: ${id}`);
  return account;
}

/** An account as the devices get it. */
export const showAccount = (office: Office, { CHARGES, ...account }: OfficeAccount): BillingAccount => ({
  ...account,
  TOTAL: sum(CHARGES, ({ AMOUNT }) => AMOUNT),
  TICKETS: ticketsOf(office, CHARGES),
  PAYMENTS: office.payoffs
    .filter(({ BILLING_ACCOUNT_ID }) => BILLING_ACCOUNT_ID === account.ID)
    .map(({ CHARGES: _, ...payoff }) => payoff),
});

export const listAccounts = (office: Office): BillingAccount[] =>
  office.billings.filter(({ DATE_ARCHIVED }) => !DATE_ARCHIVED).map((account) => showAccount(office, account));

export const showPayoff = (office: Office, { CHARGES, ...payoff }: Payoff): BillingPaymentDetail => ({
  ...payoff,
  TICKETS: ticketsOf(office, CHARGES),
});

/** Of a ticket that was partly paid another way, the total is the account's share. */
const ticketsOf = (office: Office, charges: Charge[]): TicketRecord[] =>
  charges.flatMap(({ TICKET_ID, AMOUNT }) => {
    const ticket = office.tickets.get(TICKET_ID);
    return ticket ? { ...ticket, PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, TOTAL: AMOUNT } } : [];
  });

/**
 * Puts a sale on an account. A negative amount takes it off again; that of a ticket paid off already is a credit, which
 * brings back an account that has been archived since: nobody would see it there.
 */
export function chargeAccount(office: Office, id: number, { ID }: Pick<TicketRecord, "ID">, amount: Cents): void {
  const account = amount < 0 ? office.billings.get(id)! : findAccount(office, id);
  const others = account.CHARGES.filter(({ TICKET_ID }) => TICKET_ID !== ID);
  const AMOUNT = (account.CHARGES.find(({ TICKET_ID }) => TICKET_ID === ID)?.AMOUNT ?? 0) + amount;
  office.billings.put({
    ...account,
    DATE_ARCHIVED: undefined,
    CHARGES: AMOUNT ? [...others, { TICKET_ID: ID, AMOUNT }] : others,
  });
}

/** The account with one more invoice: of all that it owes, unless the charges are named. */
export function withInvoice(
  { db }: Office,
  account: OfficeAccount,
  sent: Omit<OfficeInvoice, "ID" | "TICKET_IDS">,
  charges = account.CHARGES,
): OfficeAccount {
  const billed = new Set(account.INVOICES.flatMap(({ TICKET_IDS }) => TICKET_IDS));
  const TICKET_IDS = charges.map(({ TICKET_ID }) => TICKET_ID).filter((id) => !billed.has(id));
  return { ...account, INVOICES: [...account.INVOICES, { ID: db.next("invoice"), TICKET_IDS, ...sent }] };
}

/** Tells the devices of the accounts that a ticket was put on, once the ticket is kept as it stands now. */
export function announceAccounts(office: Office, { PAYMENT_INTENT }: TicketRecord, tell: Tell): void {
  const ids = PAYMENT_INTENT.PAYMENTS.filter(({ TYPE }) => TYPE === "BILLING").map(({ CONTENT }) => Number(CONTENT));
  for (const account of office.billings.filter(({ ID }) => ids.includes(ID))) {
    tell("BILL_UPDATE", showAccount(office, account));
  }
}
