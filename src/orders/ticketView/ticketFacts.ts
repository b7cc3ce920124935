// What the view of a ticket reads off its record.
import { fetchLineItemTaxBreakdown } from "@/pricing/priceCalculator";
import { isServiceFee } from "@/pricing/serviceFees";
import type { Cents } from "@/records/common";
import type { OtherPayment } from "@/records/menu";
import {
  type LineItem,
  type Payment,
  type PaymentIntent,
  TAX_STATUSES,
  TICKET_PAYMENT_TYPES,
  type TicketRecord,
} from "@/records/tickets";
import { toDollars } from "@/values/money";
import { sum, sumOf } from "@/values/sum";
import { capitalizeFirst } from "@/values/text";

const weights: Record<string, number> = { TIP: 1, PRE_TIP: 1, THIRD_PARTY_TIP: 1, FEE: 2, TICKET_FEE: 2 };

/** What was sold, then tips, then fees. */
export const linesInOrder = ({ ITEMS }: TicketRecord): LineItem[] =>
  [...ITEMS].sort((a, b) => (weights[a.TYPE] ?? 0) - (weights[b.TYPE] ?? 0) || (a.SEQ ?? 0) - (b.SEQ ?? 0));

export const nameOf = ({ NAME, QUANTITY }: LineItem) => (QUANTITY > 1 ? `${NAME} (x${QUANTITY})` : NAME);

export const shownTotal = ({ TOTAL, AMOUNT_TAX, TAX_STATUS }: PaymentIntent): Cents =>
  TAX_STATUS === TAX_STATUSES.OFF ? TOTAL - AMOUNT_TAX : TOTAL;

export const ownDiscounts = ({ DISCOUNTS }: LineItem) => (DISCOUNTS ?? []).filter((one) => !one.IS_TICKET_DISCOUNT);

/** Before the discounts of the whole ticket, which have rows of their own. */
export const lineAmount = (line: LineItem): Cents =>
  line.TYPE === "TICKET_REFUND"
    ? -line.AMOUNT_REFUNDED
    : line.AMOUNT + (line.AMOUNT_DISCOUNT ?? 0) - sum(ownDiscounts(line).map((one) => one.AMOUNT_ADJUSTED ?? 0));

export function taxRows({ ITEMS, PAYMENT_INTENT }: TicketRecord) {
  if (PAYMENT_INTENT.TAX_STATUS === TAX_STATUSES.OFF || !PAYMENT_INTENT.AMOUNT_TAX) return [];
  return fetchLineItemTaxBreakdown(ITEMS.map(withWholeTaxes)).filter(({ TAX_ID }) => TAX_ID);
}

/** A service fee's tax is none of the location's rates, and so stands in none of their rows. */
export function feeTax({ ITEMS, PAYMENT_INTENT }: TicketRecord): Cents {
  if (PAYMENT_INTENT.TAX_STATUS === TAX_STATUSES.OFF) return 0;
  return sum(ITEMS.filter((line) => isServiceFee(line) && !line.TAX_RATES?.length).map((fee) => fee.AMOUNT_TAX));
}

/** Where a line lists the taxes of one unit, the rows would come to less than the customer has paid. */
function withWholeTaxes({ TAX_RATES: rates, QUANTITY, AMOUNT_TAX }: LineItem) {
  const TAX_RATES = rates ?? [];
  const isPerUnit = sum(TAX_RATES.map(({ AMOUNT }) => AMOUNT)) * QUANTITY === AMOUNT_TAX;
  return { TAX_RATES: isPerUnit ? TAX_RATES.map((rate) => ({ ...rate, AMOUNT: rate.AMOUNT * QUANTITY })) : TAX_RATES };
}

/** What is amiss with the money, if anything. */
export function paymentState({ TYPE, PAYMENT_INTENT }: TicketRecord): string | null {
  const { PAYMENTS, TOTAL, PRE_AUTHORIZATION_ID, DATE_CAPTURED, DATE_VOIDED } = PAYMENT_INTENT;
  // A void gives its money back in a second step, which a restart or a refusal may have kept from happening.
  const owed = DATE_VOIDED ? PAYMENT_INTENT.AMOUNT_PAYED - PAYMENT_INTENT.AMOUNT_REFUNDED : 0;
  if (owed > 0) return `Voided, ${toDollars(owed, true)} not refunded`;
  const isCovered = PAYMENTS && sum(PAYMENTS.map(({ AMOUNT }) => AMOUNT)) === TOTAL;
  if (!isCovered && TYPE !== "INVOICE") return PRE_AUTHORIZATION_ID ? "Pre-Auth Pending" : "Pending Payment";
  if (!DATE_CAPTURED) return "Un-captured";
  return DATE_VOIDED ? "Voided" : null;
}

export const isToPay = ({ PAYMENT_INTENT }: TicketRecord) => !PAYMENT_INTENT.DATE_PAYED && !PAYMENT_INTENT.DATE_VOIDED;

/**
 * A ticket that is still to pay, with the lines that the open tickets have by now: another register may have added to it
 * since it was read, and so may the cart here, which the sums of the back office don't know yet.
 */
export function withLatestLines(ticket: TicketRecord, held?: TicketRecord): TicketRecord {
  if (!held?.PAYMENT_INTENT || !isToPay(ticket)) return ticket;
  const { ITEMS, savedItems, DISCOUNTS, TIP, FEES, PAYMENT_INTENT: intent } = held;
  const total = (field: "AMOUNT" | "AMOUNT_TAX" | "TOTAL") =>
    intent[field] + sumOf(ITEMS, (line) => line[field]) - sumOf(savedItems ?? ITEMS, (line) => line[field]);
  const sums = { AMOUNT: total("AMOUNT"), AMOUNT_TAX: total("AMOUNT_TAX"), TOTAL: total("TOTAL") };
  return { ...ticket, ITEMS, savedItems, DISCOUNTS, TIP, FEES, PAYMENT_INTENT: { ...intent, ...sums } };
}

export const isPaidBy = ({ PAYMENT_INTENT }: TicketRecord, type: string) =>
  (PAYMENT_INTENT.PAYMENTS ?? []).some(({ TYPE }) => TYPE === type);

export function paymentLabel({ TYPE, CARD, CONTENT, AMOUNT }: Payment, otherPayments: OtherPayment[]): string {
  const label = TICKET_PAYMENT_TYPES[TYPE] ?? "";
  const content = Number.parseInt(String(CONTENT), 10);
  if (TYPE === "CASH") return `${toDollars(content, true)} Cash (${toDollars(content - AMOUNT, true)} Change Given)`;
  if (CARD && (TYPE === "CARD_PRESENT" || TYPE === "CARD_NOT_PRESENT")) {
    return `${label} - ${capitalizeFirst(CARD.BRAND ?? "")} ${capitalizeFirst(CARD.FUNDING ?? "")} ${CARD.LAST_FOUR ?? ""}`;
  }
  const other = TYPE === "CUSTOM_TYPE" && otherPayments.find(({ ID }) => ID === content);
  return other ? `${label} - ${other.NAME}` : label;
}
