// What was sold, worked out from the tickets whenever somebody asks. A line counts when it is paid, a refund when it is
// made.
import type { Time } from "@/records/common";
import { exampleMenu } from "@/records/examples/menu";
import type { DiscountSummary, PaymentMethodRecord, SalesFigures, SalesSummary } from "@/records/reports";
import type { LineItem, Payment, TicketRecord } from "@/records/tickets";
import { type Call, Refusal, type Routes } from "../call";
import { sum } from "../office/sum";

export const reportRoutes: Routes = {
  "POST report/salessummary": (call): SalesSummary => {
    if (call.list("EXECUTE_REPORTS").some((frame) => frame !== "TIMESPAN")) {
      throw new Refusal("REQUEST_INVALID", "No such time frame");
    }
    const trade = findTrade(call, chosenLocations(call));
    return { TIMESPAN: [salesFigures(trade)], PAYMENT_METHODS: paymentMethods(trade.payments) };
  },
  "POST report/discounts": (call): DiscountSummary => ({
    BREAKDOWN: discountBreakdown(findTrade(call, [call.location.ID])),
  }),
};

function chosenLocations({ list, account, location }: Call): number[] {
  const ids = list<number>("LOCATION_ID_ARRAY");
  const isOwn = (id: number) =>
    account.LOCATIONS.some((own) => own.ID === id && own.COMPANY_ID === location.COMPANY_ID);
  if (!ids.length || !ids.every(isOwn)) throw new Refusal("LOCATION_INVALID", `No locations of this company: ${ids}`);
  return ids;
}

type Trade = ReturnType<typeof findTrade>;

/** All that happened at these locations within the request's range. A voided sale never took place. */
function findTrade({ office, number }: Call, locations: number[]) {
  const [start, end] = [number("START_EPOCH"), number("END_EPOCH")];
  if (end < start) throw new Refusal("REQUEST_INVALID", "The range ends before it starts");
  const isInRange = (time?: Time | null) => time != null && time >= start && time <= end;
  const counts = ({ LOCATION_ID, PAYMENT_INTENT }: TicketRecord) =>
    locations.includes(LOCATION_ID ?? 0) && !PAYMENT_INTENT.DATE_VOIDED;
  const tickets = office.tickets.filter(counts);
  const intents = tickets.map(({ PAYMENT_INTENT }) => PAYMENT_INTENT);
  const made = <Item extends { DATE_CREATED: Time }>(items: Item[]) =>
    items.filter(({ DATE_CREATED }) => isInRange(DATE_CREATED));
  return {
    lines: tickets.flatMap((ticket) =>
      ticket.ITEMS.filter(({ DATE_PAYED }) => isInRange(DATE_PAYED)).map((line) => ({ ...line, ticket })),
    ),
    payments: made(intents.flatMap(({ PAYMENTS }) => PAYMENTS)),
    refunds: made(intents.flatMap(({ REFUNDS }) => REFUNDS ?? [])),
    transactions: made(intents.flatMap(({ TRANSACTIONS }) => TRANSACTIONS)),
  };
}

/** Under which figure a line counts. Service fees, custom fees and donations are sales. */
function kindOf({ TYPE, NOTES }: LineItem) {
  if (TYPE === "TICKET_REFUND") return "refund";
  if (TYPE.endsWith("TIP")) return "tip";
  if (TYPE.endsWith("GIFT_CARD")) return "gift card";
  return TYPE === "FEE" && NOTES !== "Service Fee" ? "fee" : "sale";
}

function salesFigures({ lines, refunds, transactions }: Trade): SalesFigures {
  const of = (kind: ReturnType<typeof kindOf>) => lines.filter((line) => kindOf(line) === kind);
  const amount = (some: LineItem[]) => sum(some, ({ AMOUNT }) => AMOUNT);
  const sold = lines.filter((line) => kindOf(line) !== "refund");
  const DISCOUNTS = sum(sold, ({ AMOUNT_DISCOUNT }) => AMOUNT_DISCOUNT);
  const GROSS_SALES = amount(of("sale")) + sum(of("sale"), ({ AMOUNT_DISCOUNT }) => AMOUNT_DISCOUNT);
  const TOTAL_COLLECTED = sum(sold, ({ TOTAL }) => TOTAL);
  const REFUNDS = sum(refunds, ({ AMOUNT }) => AMOUNT);
  const PROCESSING_FEES = sum(transactions, ({ AMOUNT_PROCESSING }) => AMOUNT_PROCESSING);
  return {
    GROSS_SALES,
    DISCOUNTS,
    NET_SALES: GROSS_SALES - DISCOUNTS,
    TAXES: sum(sold, ({ AMOUNT_TAX }) => AMOUNT_TAX),
    TIPS: amount(of("tip")),
    FEES_COLLECTED: amount(of("fee")),
    TOTAL_COLLECTED,
    REFUNDS,
    PROCESSING_FEES,
    NET_TOTAL: TOTAL_COLLECTED - REFUNDS - PROCESSING_FEES,
  };
}

const GROUPS = { CARDS: ["CARD_PRESENT", "CARD_NOT_PRESENT"], GIFT_CARDS: ["GIFT_CARD", "E_GIFT_CARD"] };

/** A way of paying that nobody used has no record. */
function paymentMethods(payments: Payment[]) {
  const records = (namesOf: (payment: Payment) => string[]) => {
    const all: Record<string, PaymentMethodRecord> = {};
    for (const payment of payments) {
      for (const PAYMENT_TYPE of namesOf(payment)) {
        all[PAYMENT_TYPE] ??= { PAYMENT_TYPE, PAYMENT_COUNT: 0, TOTAL_COLLECTED: 0 };
        all[PAYMENT_TYPE].PAYMENT_COUNT++;
        all[PAYMENT_TYPE].TOTAL_COLLECTED += payment.AMOUNT;
      }
    }
    return all;
  };
  const groupsOf = (type: string) => Object.entries(GROUPS).flatMap(([name, of]) => (of.includes(type) ? [name] : []));
  const customName = ({ CONTENT }: Payment) =>
    exampleMenu.otherPayments.find(({ ID }) => ID === Number(CONTENT))?.NAME ?? "Other";
  return {
    PAYMENT_METHOD_RECORDS: records(({ TYPE }) => [TYPE, ...groupsOf(TYPE)]),
    CUSTOM_TYPE_BREAKDOWN: records((payment) => (payment.TYPE === "CUSTOM_TYPE" ? [customName(payment)] : [])),
  };
}

/** By name. A ticket's discount counts with its shares on the lines, which have no name of their own. */
function discountBreakdown({ lines }: Trade) {
  const byName = new Map<string, number>();
  for (const { DISCOUNTS, ticket } of lines) {
    for (const share of DISCOUNTS ?? []) {
      const keys = ["DISCOUNT_ID", "PROMOTION_ID", "REDEEM_RULE_ID", "PERCENT_AMOUNT"] as const;
      const whole = ticket.DISCOUNTS.find((discount) => keys.every((key) => discount[key] === share[key]));
      const ofMenu = exampleMenu.discounts.find(({ ID }) => ID === share.DISCOUNT_ID);
      const name = (share.IS_TICKET_DISCOUNT ? whole : share)?.NAME || ofMenu?.NAME || "Custom Discount";
      byName.set(name, (byName.get(name) ?? 0) + share.AMOUNT_ADJUSTED);
    }
  }
  return [...byName].map(([NAME, AMOUNT_DISCOUNT]) => ({ NAME, AMOUNT_DISCOUNT }));
}
