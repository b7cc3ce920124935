import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { Payment, TicketRecord } from "@/records/tickets";
import { toDollars } from "@/values/money";

// Whose payments a ticket holds. That it is paid doesn't say that this register's money is on it.

export const hasCardPayment = (ticket: TicketRecord, id: string): boolean =>
  paymentsOf(ticket).some((payment) => isCardPayment(payment, id));

/** The card payments among a sale's tenders. */
export const cardsOf = (sources: PaymentSource[]) => sources.flatMap(({ INTENT }) => INTENT ?? []);

const paymentsOf = ({ PAYMENT_INTENT }: TicketRecord) => PAYMENT_INTENT?.PAYMENTS ?? [];

const isCardPayment = ({ CONTENT, CARD }: Payment, id: string) => CONTENT === id || CARD?.PAYMENT_ID === id;

/** For a sentence that the cashier reads. */
export const describeCard = ({ amount }: { amount?: Cents }): string =>
  amount ? `a card payment of ${toDollars(amount, true)}` : "a card payment";
