// The one way of counting under all reports. Tickets and payoffs are written out as entries, whenever somebody asks; a
// report only groups them and adds them up. So whatever they are grouped by, the groups come to the same whole.
//
// A line counts when it is paid and a refund when it is made, so a day that is over never changes: a sale that is
// voided later stands as that sale and its refund.
import type { Cents, Time } from "@/records/common";
import type { SalesFigures } from "@/records/reports";
import type { LineItem, Payment, TicketRecord } from "@/records/tickets";
import type { Payoff } from "../office/billing";
import { cost } from "../office/payments";
import type { OfficeRefund } from "../office/refunds";
import { spread, sum } from "../office/sum";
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
  "REFUNDS",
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
  tender?: Pick<Payment, "TYPE" | "CONTENT">;
}

export function readLedger(scope: Scope): Entry[] {
  const { office, locations } = scope;
  const isHere = ({ LOCATION_ID }: { LOCATION_ID?: number }) => locations.includes(LOCATION_ID ?? 0);
  const isTouched = ({ ITEMS, PAYMENT_INTENT }: TicketRecord) =>
    ITEMS.some(({ DATE_PAYED }) => covers(scope, DATE_PAYED)) ||
    PAYMENT_INTENT.REFUNDS?.some(({ DATE_CREATED }) => covers(scope, DATE_CREATED));
  return [
    ...office.tickets.filter((ticket) => isHere(ticket) && isTouched(ticket)).flatMap(entriesOf),
    ...office.payoffs.filter(isHere).flatMap((payoff) => entriesOfPayoff(scope, payoff)),
  ].filter(({ time }) => covers(scope, time));
}

export const addUp = (entries: Entry[]) => totalsOf(entries, AMOUNTS);

/** `netOfRefunds`: for the tables that list the refunds above the net sales. */
export function salesFigures(entries: Entry[], netOfRefunds = false): SalesFigures {
  const { QUANTITY, PAID, PAID_TIPS, PAID_BACK, ...all } = addUp(entries);
  const GROSS_SALES = all.PRODUCT_SALES + all.SERVICE_FEES_COLLECTED + all.CUSTOM_FEES_COLLECTED;
  const FEES_COLLECTED = all.DELIVERY_FEES_COLLECTED + all.PASS_PROCESSING_COLLECTED;
  const TOTAL_COLLECTED = GROSS_SALES - all.DISCOUNTS + all.TIPS + all.GIFT_CARDS + FEES_COLLECTED + all.TAXES;
  const CARD_TIPS = sum(entries, (entry) => (entry.tender?.TYPE.startsWith("CARD") ? entry.PAID_TIPS : 0));
  return {
    ...all,
    ORDER_COUNT: new Set(entries.filter((entry) => entry.QUANTITY).map(({ ticket }) => ticket)).size,
    GROSS_SALES,
    NET_SALES: GROSS_SALES - all.DISCOUNTS - (netOfRefunds ? all.REFUNDS : 0),
    CARD_TIPS,
    CASH_TIPS: all.TIPS - CARD_TIPS - all.THIRD_PARTY_TIPS,
    FEES_COLLECTED,
    TOTAL_COLLECTED,
    NET_PAYMENT: TOTAL_COLLECTED - all.REFUNDS,
    NET_TOTAL: TOTAL_COLLECTED - all.REFUNDS - all.PROCESSING_FEES,
  };
}

export const PLATFORMS = ["POS", "KIOSK", "MOBILE", "WEB", "THIRD"];

export const platformOf = ({ ticket }: Entry): string => (ticket.THIRD_PARTY_ID ? "THIRD" : ticket.PLATFORM);

/** All that has happened to a ticket, whenever that was. */
export function entriesOf(ticket: TicketRecord): Entry[] {
  const { PAYMENTS, REFUNDS = [], TRANSACTIONS } = ticket.PAYMENT_INTENT;
  const entries: Entry[] = [];
  const enter = (time: Time, fields: Partial<Entry>) =>
    entries.push({ time, location: ticket.LOCATION_ID!, ticket, ...fields });

  for (const line of ticket.ITEMS) {
    if (!line.DATE_PAYED) continue;
    const { QUANTITY, AMOUNT, AMOUNT_TAX: TAXES } = line;
    const DISCOUNTS = line.AMOUNT_DISCOUNT ?? 0;
    const THIRD_PARTY_TIPS = line.TYPE === "THIRD_PARTY_TIP" ? AMOUNT : 0;
    enter(line.DATE_PAYED, { line, QUANTITY, [kindOf(line)]: AMOUNT + DISCOUNTS, DISCOUNTS, TAXES, THIRD_PARTY_TIPS });
  }
  for (const payment of PAYMENTS) enter(payment.DATE_CREATED, taken(payment, tipOf(ticket, payment)));
  for (const { DATE_CREATED, AMOUNT, SHARES = [[0, AMOUNT]] } of REFUNDS as OfficeRefund[]) {
    for (const [id, REFUNDS] of SHARES)
      enter(DATE_CREATED, { line: ticket.ITEMS.find(({ ID }) => ID === id), REFUNDS });
  }
  for (const { TYPE, DATE_CREATED, PAYMENT, TOTAL } of TRANSACTIONS) {
    if (TYPE === "REFUND") enter(DATE_CREATED, { tender: PAYMENT, PAID_BACK: TOTAL });
  }
  return entries;
}

/** Under which figure a line counts. Donations count as custom fees. */
export function kindOf({ TYPE, NAME, NOTES }: LineItem): Amount {
  if (TYPE.endsWith("PRODUCT")) return "PRODUCT_SALES";
  if (TYPE.endsWith("TIP")) return "TIPS";
  if (TYPE.endsWith("GIFT_CARD")) return "GIFT_CARDS";
  if (TYPE !== "FEE") return "CUSTOM_FEES_COLLECTED";
  if (NOTES === "Service Fee") return "SERVICE_FEES_COLLECTED";
  return NAME === "Processing Fee" ? "PASS_PROCESSING_COLLECTED" : "DELIVERY_FEES_COLLECTED";
}

const taken = (payment: Payment, PAID_TIPS: Cents) => ({
  tender: payment,
  PAYMENT_COUNT: 1,
  PAID: payment.AMOUNT,
  PAID_TIPS,
  PROCESSING_FEES: cost(payment),
});

/** The tip that it names, and its share of those that no payment names, such as an automatic gratuity. */
function tipOf({ ITEMS, PAYMENT_INTENT }: TicketRecord, payment: Payment): Cents {
  const together = PAYMENT_INTENT.PAYMENTS.filter(({ DATE_CREATED }) => DATE_CREATED === payment.DATE_CREATED);
  const isTip = ({ TYPE, DATE_PAYED }: LineItem) =>
    ["TIP", "PRE_TIP"].includes(TYPE) && DATE_PAYED === payment.DATE_CREATED;
  const unnamed = sum(ITEMS.filter(isTip), ({ AMOUNT }) => AMOUNT) - sum(together, ({ AMOUNT_TIP }) => AMOUNT_TIP);
  const weights = together.map(({ AMOUNT, AMOUNT_TIP }) => AMOUNT - AMOUNT_TIP);
  return payment.AMOUNT_TIP + spread(unnamed, weights)[together.indexOf(payment)]!;
}

/** No second sale: the money moves from the account to its tender. Its tip and its cost go with its first ticket. */
function entriesOfPayoff({ office }: Scope, { DATE_CREATED, LOCATION_ID, CHARGES, TOTAL, PAYMENT }: Payoff): Entry[] {
  const place = { time: DATE_CREATED, location: LOCATION_ID, ticket: office.tickets.get(CHARGES[0]!.TICKET_ID)! };
  return [
    { ...place, tender: { TYPE: "BILLING", CONTENT: null }, PAID: -TOTAL },
    { ...place, ...taken(PAYMENT, PAYMENT.AMOUNT_TIP), TIPS: PAYMENT.AMOUNT_TIP },
  ];
}
