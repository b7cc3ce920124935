import { type PaymentSource, TENDERS } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { isIn } from "@/records/lineNames";
import type { LineItem, Payment, TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import { toDollars } from "@/values/money";

// Whose payments a ticket holds. That it is paid doesn't say that this register's money is on it.

interface Payer {
  /** The sale's payment was sent, and may have arrived. */
  wasSent: boolean;
  /** The `ID` of the device that took the money. */
  device?: number;
  /** The lines that it was to pay. */
  items?: LineItem[];
}

/**
 * Whether the ticket holds these tenders. A card payment has an id. Cash looks the same wherever it was paid: it counts
 * only when this sale's payment may have arrived, and it was this device that has paid these lines.
 */
export function isPaidWith(ticket: TicketRecord, sources: PaymentSource[], payer: Payer): boolean {
  const { wasSent, device, items = [] } = payer;
  const { ACTIONS = [], LAST_ACTION } = ticket.PAYMENT_INTENT ?? {};
  const isDue = isIn(items.filter(({ DATE_PAYED }) => !DATE_PAYED));
  const step = ticket.ITEMS?.find((line) => line.PAYMENT_ACTION_ID && isDue(line))?.PAYMENT_ACTION_ID;
  const payedBy = (ACTIONS.find(hasId(step)) ?? LAST_ACTION)?.DEVICE_ID;
  if (payedBy && device && payedBy !== device && !sources.some(isCard)) return false;
  const payments = [...paymentsOf(ticket)];
  if (payments.length === 0) return wasSent; // the reply doesn't list them
  const isThere = (source: PaymentSource) => {
    const place = payments.findIndex((payment) => isPaymentOf(source, payment));
    return place >= 0 && payments.splice(place, 1).length > 0;
  };
  return (wasSent || sources.some(isCard)) && sources.length > 0 && sources.every(isThere);
}

const isCard = ({ TYPE }: PaymentSource) => TYPE === "CARD_PRESENT" || TYPE === "CARD_NOT_PRESENT";

function isPaymentOf(source: PaymentSource, payment: Payment): boolean {
  const { TYPE, AMOUNT, CONTENT, INTENT } = source;
  if (isCard(source)) return isCardPayment(payment, INTENT?.id ?? String(CONTENT));
  const isSameCash = Number(payment.CONTENT) === Number(CONTENT);
  return payment.TYPE === TYPE && payment.AMOUNT === AMOUNT && (TYPE !== "CASH" || isSameCash);
}

export const hasCardPayment = (ticket: TicketRecord, id: string): boolean =>
  paymentsOf(ticket).some((payment) => isCardPayment(payment, id));

/** The card payments among a sale's tenders. */
export const cardsOf = (sources: PaymentSource[]) => sources.flatMap(({ INTENT }) => INTENT ?? []);

const paymentsOf = ({ PAYMENT_INTENT }: TicketRecord) => PAYMENT_INTENT?.PAYMENTS ?? [];

const isCardPayment = ({ CONTENT, CARD }: Payment, id: string) => CONTENT === id || CARD?.PAYMENT_ID === id;

/** For a sentence that the cashier reads. */
export const describeCard = ({ amount }: { amount?: Cents }): string =>
  amount ? `a card payment of ${toDollars(amount, true)}` : "a card payment";

/** "$3.00 in cash and $2.14 by card" */
export const describeTenders = (sources: Pick<PaymentSource, "TYPE" | "AMOUNT">[]): string => {
  const ways = new Map<string, Cents>();
  for (const { TYPE, AMOUNT } of sources) {
    const { words } = TENDERS[TYPE!];
    ways.set(words, (ways.get(words) ?? 0) + (AMOUNT ?? 0));
  }
  return [...ways].map(([words, amount]) => `${toDollars(amount, true)} ${words}`).join(" and ");
};

/** What the customer has put on the counter, and gets back where the sale comes to nothing. */
export const handedOver = (sources: PaymentSource[]): PaymentSource[] =>
  sources.filter(({ TYPE, AMOUNT }) => TYPE && AMOUNT && TENDERS[TYPE].isHandedOver);
