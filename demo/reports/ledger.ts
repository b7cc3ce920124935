// The one way of counting under all reports. Tickets and payoffs are written out as entries, whenever somebody asks; a
// report only groups them and adds them up. So whatever they are grouped by, the groups come to the same whole.
//
// A line counts when it is paid and a refund when it is made, so a day that is over never changes: a sale that is
// voided later stands as that sale and its refund. A refund takes its goods off the net sales, and its tax, fees and tip
// off theirs.
import type { Cents, Time } from "@/records/common";
import type { SalesFigures } from "@/records/reports";
import type { LineItem, Payment, PaymentType, TicketRecord } from "@/records/tickets";
import type { Payoff } from "../office/billing";
import { findGiftCard } from "../office/giftCards";
import type { Office } from "../office/office";
import { cost, type OfficePayment, tipOf } from "../office/payments";
import type { OfficeRefund } from "../office/refunds";
import { sum } from "../office/sum";
import { totalsOf } from "./group";
import { covers, type Scope } from "./scope";

const AMOUNTS = [
  // Of lines
  "QUANTITY",
  "PRODUCT_SALES",
  "SERVICE_FEES_COLLECTED",
  "CUSTOM_FEES_COLLECTED",
  "GIFT_CARDS",
  "DELIVERY_FEES_COLLECTED",
  "PASS_PROCESSING_COLLECTED",
  "TIPS",
  "THIRD_PARTY_TIPS",
  "DISCOUNTS",
  "TAXES",
  /** Of goods and the fees that count among the gross sales; what else went back lowers its own figure. */
  "RETURNED_SALES",
  /** All that the customers paid for them, and got back. */
  "COLLECTED",
  "RETURNED",
  // Of payments
  "PAYMENT_COUNT",
  "PAID",
  "PAID_TIPS",
  "PAID_BACK",
  "PROCESSING_FEES",
] as const;
type Amount = (typeof AMOUNTS)[number];

/** What a line was sold for or refunded by, or what a payment took or gave back. */
export interface Entry extends Partial<Record<Amount, number>> {
  time: Time;
  location: number;
  ticket: TicketRecord;
  line?: LineItem;
  /** Without a line: what a house account paid. */
  payoff?: Payoff;
  tender?: { TYPE: PaymentType | typeof HELD; CONTENT: Payment["CONTENT"] };
}

export function readLedger(scope: Scope): Entry[] {
  const { office, locations } = scope;
  const isHere = ({ LOCATION_ID }: { LOCATION_ID?: number }) => locations.includes(LOCATION_ID ?? 0);
  const isTouched = ({ ITEMS, PAYMENT_INTENT: { PAYMENTS, REFUNDS = [] } }: TicketRecord) =>
    ITEMS.some(({ DATE_PAYED }) => covers(scope, DATE_PAYED)) ||
    PAYMENTS.some(({ DATE_CAPTURED }) => covers(scope, DATE_CAPTURED)) ||
    REFUNDS.some(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  return [
    ...office.tickets
      .filter((ticket) => isHere(ticket) && isTouched(ticket))
      .flatMap((ticket) => entriesOf(office, ticket)),
    ...office.payoffs.filter(isHere).flatMap((payoff) => entriesOfPayoff(office, payoff)),
  ].filter(({ time }) => covers(scope, time));
}

export const addUp = (entries: Entry[]) => totalsOf(entries, AMOUNTS);

/**
 * `REFUNDS` are the money that went back; in a table that lists them above the net sales, what they take off these.
 */
export function salesFigures(entries: Entry[], isAboveNetSales = false): SalesFigures {
  const { QUANTITY, PAID, PAID_TIPS, PAID_BACK, COLLECTED, RETURNED, RETURNED_SALES, ...all } = addUp(entries);
  const GROSS_SALES = all.PRODUCT_SALES + all.SERVICE_FEES_COLLECTED + all.CUSTOM_FEES_COLLECTED;
  const tipsBy = (type: string) =>
    sum(entries, ({ tender, PAID_TIPS }) => (tender?.TYPE.startsWith(type) ? PAID_TIPS : 0));
  return {
    ...all,
    ORDER_COUNT: new Set(entries.filter((entry) => entry.QUANTITY).map(({ ticket }) => ticket)).size,
    GROSS_SALES,
    NET_SALES: GROSS_SALES - all.DISCOUNTS - RETURNED_SALES,
    CARD_TIPS: tipsBy("CARD"),
    CASH_TIPS: tipsBy("CASH"),
    FEES_COLLECTED: all.DELIVERY_FEES_COLLECTED + all.PASS_PROCESSING_COLLECTED,
    TOTAL_COLLECTED: COLLECTED,
    REFUNDS: isAboveNetSales ? RETURNED_SALES : RETURNED,
    NET_PAYMENT: COLLECTED - RETURNED,
    NET_TOTAL: COLLECTED - RETURNED - all.PROCESSING_FEES,
  };
}

export const PLATFORMS = ["POS", "KIOSK", "MOBILE", "WEB", "THIRD"];

export const platformOf = ({ ticket }: Entry): string => (ticket.THIRD_PARTY_ID ? "THIRD" : ticket.PLATFORM);

/** All that has happened to a ticket, whenever that was. */
export function entriesOf(office: Office, ticket: TicketRecord): Entry[] {
  const { PAYMENTS, REFUNDS = [], TRANSACTIONS } = ticket.PAYMENT_INTENT;
  const entries: Entry[] = [];
  const enter = (time: Time, fields: Partial<Entry>) =>
    entries.push({ time, location: ticket.LOCATION_ID!, ticket, ...fields });

  for (const line of ticket.ITEMS) {
    if (!line.DATE_PAYED) continue;
    const { QUANTITY, AMOUNT, AMOUNT_TAX: TAXES, TOTAL: COLLECTED } = line;
    const DISCOUNTS = line.AMOUNT_DISCOUNT ?? 0;
    const THIRD_PARTY_TIPS = line.TYPE === "THIRD_PARTY_TIP" ? AMOUNT : 0;
    const sold = { [kindOf(line)]: AMOUNT + DISCOUNTS, DISCOUNTS, TAXES, THIRD_PARTY_TIPS, COLLECTED };
    enter(line.DATE_PAYED, { line, QUANTITY, ...sold });
  }
  const returned = new Map<LineItem, Cents>();
  for (const { DATE_CREATED, SHARES = [] } of REFUNDS as OfficeRefund[]) {
    for (const [id, RETURNED] of SHARES) {
      const line = ticket.ITEMS.find(({ ID }) => ID === id)!;
      const before = returned.get(line) ?? 0;
      returned.set(line, before + RETURNED);
      enter(DATE_CREATED, { line, RETURNED, ...takenBack(line, before, before + RETURNED) });
    }
  }
  for (const payment of PAYMENTS as OfficePayment[]) {
    const { DATE_CREATED, DATE_CAPTURED, LATE_TIP = 0 } = payment;
    const paid = taken(office, payment, tipOf(ticket, payment));
    if (DATE_CAPTURED === DATE_CREATED) {
      enter(DATE_CREATED, paid);
      continue;
    }
    // The customer owes it until the card is charged.
    const { PAYMENT_COUNT } = paid;
    const PAID = paid.PAID - LATE_TIP;
    enter(DATE_CREATED, { tender: OWED, PAYMENT_COUNT, PAID });
    if (!DATE_CAPTURED) continue;
    enter(DATE_CAPTURED, { tender: OWED, PAYMENT_COUNT: -PAYMENT_COUNT, PAID: -PAID });
    enter(DATE_CAPTURED, paid);
  }
  for (const { TYPE, DATE_CREATED, PAYMENT, TOTAL, AMOUNT_TIP } of TRANSACTIONS) {
    if (TYPE !== "REFUND") continue;
    const tender = PAYMENT?.DATE_CAPTURED ? tenderOf(office, PAYMENT) : OWED;
    enter(DATE_CREATED, { tender, PAID_BACK: TOTAL, PAID_TIPS: -AMOUNT_TIP });
  }
  return entries;
}

/** What a card that is only held will pay. */
export const HELD = "HELD";
const OWED: Entry["tender"] = { TYPE: HELD, CONTENT: null };

/** What a line's refund takes off the figures, when so much of it had gone back before it and after it. */
function takenBack(line: LineItem, before: Cents, after: Cents): Partial<Entry> {
  const taxOf = (cents: Cents) => (line.TOTAL ? Math.round((line.AMOUNT_TAX * cents) / line.TOTAL) : 0);
  const tax = taxOf(after) - taxOf(before);
  const price = after - before - tax;
  const kind = kindOf(line);
  if (GROSS.includes(kind)) return { RETURNED_SALES: price, TAXES: -tax };
  return { [kind]: -price, TAXES: -tax, THIRD_PARTY_TIPS: line.TYPE === "THIRD_PARTY_TIP" ? -price : 0 };
}

const GROSS: Amount[] = ["PRODUCT_SALES", "SERVICE_FEES_COLLECTED", "CUSTOM_FEES_COLLECTED"];

/** Under which figure a line counts. Donations count as custom fees. */
export function kindOf({ TYPE, NAME, NOTES }: LineItem): Amount {
  if (TYPE.endsWith("PRODUCT")) return "PRODUCT_SALES";
  if (TYPE.endsWith("TIP")) return "TIPS";
  if (TYPE.endsWith("GIFT_CARD")) return "GIFT_CARDS";
  if (TYPE !== "FEE") return "CUSTOM_FEES_COLLECTED";
  if (NOTES === "Service Fee") return "SERVICE_FEES_COLLECTED";
  return NAME === "Processing Fee" ? "PASS_PROCESSING_COLLECTED" : "DELIVERY_FEES_COLLECTED";
}

const taken = (office: Office, payment: Payment, PAID_TIPS: Cents) => ({
  tender: tenderOf(office, payment),
  PAYMENT_COUNT: 1,
  PAID: payment.AMOUNT,
  PAID_TIPS,
  PROCESSING_FEES: cost(payment),
});

/** Registers call every gift card a digital one. */
function tenderOf(office: Office, { TYPE, CONTENT }: Payment): Entry["tender"] {
  if (!TYPE.endsWith("GIFT_CARD")) return { TYPE, CONTENT };
  return { TYPE: findGiftCard(office, CONTENT)?.PAN_ID ? "GIFT_CARD" : "E_GIFT_CARD", CONTENT };
}

/** No second sale: the money moves from the account to its tender. Its tip and its cost go with its first ticket. */
function entriesOfPayoff(office: Office, payoff: Payoff): Entry[] {
  const { DATE_CREATED, LOCATION_ID, CHARGES, TOTAL, PAYMENT } = payoff;
  const place = { time: DATE_CREATED, location: LOCATION_ID, ticket: office.tickets.get(CHARGES[0]!.TICKET_ID)! };
  const { AMOUNT_TIP } = PAYMENT;
  return [
    { ...place, tender: { TYPE: "BILLING", CONTENT: null }, PAID: -TOTAL },
    { ...place, payoff, ...taken(office, PAYMENT, AMOUNT_TIP), TIPS: AMOUNT_TIP, COLLECTED: AMOUNT_TIP },
  ];
}
