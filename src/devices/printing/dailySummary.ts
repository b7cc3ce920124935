/*
 * Prints the figures of a day in three sections: sales, payments and discounts. Sales are mostly
 * taken over as the reply gives them, while the totals of payments and discounts are added up here
 * from the records that are printed below them. The sections are written in turn onto one slip,
 * and sums that are taken away stand in brackets.
 */
import { officeTime } from "@/backoffice/officeTime";
import type { Cents } from "@/records/common";
import type {
  DiscountSummary,
  PaymentMethodRecord,
  PaymentMethods,
  SalesFigures,
  SalesSummary,
} from "@/records/reports";
import type { Location } from "@/records/shop";
import { type PaymentType, TICKET_PAYMENT_TYPES } from "@/records/tickets";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { Slip } from "./Slip";

/**
 * Start and end are times that dayjs can read, and appear in the head as the span of the report.
 */
interface Day {
  START_EPOCH: number;
  END_EPOCH: number;
}

/** What was sold, paid and given away in a day. Whatever the replies lack counts as 0. */
export function composeDailySummary(
  day: Day,
  sales: SalesSummary,
  discounts: DiscountSummary,
  location: Location | null,
): Slip {
  const at = (time: number) => dayjs(time).format("MM/DD/YY hh:mma");
  const head = [
    `Reported at ${at(officeTime())}`,
    `${at(day.START_EPOCH)} - ${at(day.END_EPOCH)}`,
    location?.NAME ?? "",
  ];
  const slip = new Slip().feed(3).print("Daily Summary", { align: "center", wide: true, tall: true });
  slip.print(head, { align: "center" }).feed(2);
  // Only the first time span is printed, so the reply should cover the day as one span. Without
  // one, the section is filled from an empty record.
  printSalesSummary(slip, sales.TIMESPAN?.[0] ?? {});
  printPaymentMethods(slip, sales.PAYMENT_METHODS ?? {});
  printDiscounts(slip, discounts);
  return slip.feed(3).cut();
}

function printSalesSummary(slip: Slip, figures: Partial<SalesFigures>) {
  // These three need a default because they are calculated with; undefined would turn the refunds
  // into NaN.
  const { GROSS_SALES = 0, DISCOUNTS = 0, NET_SALES = 0 } = figures;
  // Without the tax and the tips that went back with it. Some back offices tell discounts as negative.
  const refunded = GROSS_SALES - Math.abs(DISCOUNTS) - NET_SALES;
  slip.print(["SALES", ""], heading);
  slip.row("Gross Sales", added(GROSS_SALES), bold).row(" Discounts", taken(DISCOUNTS));
  // The row is left out when nothing was refunded, unlike the other rows, which stay even when
  // they are 0.
  if (refunded) slip.row(" Refunded Sales", taken(refunded));
  slip.feed().row("Net Sales", added(NET_SALES), bold).row(" Taxes", added(figures.TAXES));
  slip.row(" Tips", added(figures.TIPS)).row(" Fees", added(figures.FEES_COLLECTED)).feed();
  slip.row("Total Collected", added(figures.TOTAL_COLLECTED), bold).row(" Refunds", taken(figures.REFUNDS));
  slip.row(" Processing Fees", taken(figures.PROCESSING_FEES)).feed();
  slip.row("Net Total", added(figures.NET_TOTAL), bold);
}

/** In the order of the rows. A part is counted in the row above it. */
const METHODS: Record<PaymentType | "CARDS" | "BANK_PAYOUT" | "GIFT_CARDS", "row" | "part" | null> = {
  CASH: "row",
  CARDS: "row",
  CARD_PRESENT: "part",
  CARD_NOT_PRESENT: "part",
  BANK_PAYOUT: "row",
  GIFT_CARDS: "row",
  GIFT_CARD: "part",
  E_GIFT_CARD: "part",
  REWARD: "row",
  CUSTOM_TYPE: null, // each has a row with its own name
  BALANCE: null,
  BILLING: null, // paid later
  CHECK: null,
};

function printPaymentMethods(slip: Slip, { PAYMENT_METHOD_RECORDS, CUSTOM_TYPE_BREAKDOWN }: PaymentMethods) {
  // A method that the reply doesn't mention gets an empty record, so its row is still printed,
  // with a count of 0.
  const recordOf = (PAYMENT_TYPE: string) =>
    PAYMENT_METHOD_RECORDS?.[PAYMENT_TYPE] ?? { PAYMENT_TYPE, PAYMENT_COUNT: 0, TOTAL_COLLECTED: 0 };
  const custom = Object.values(CUSTOM_TYPE_BREAKDOWN ?? {});
  // `Object.entries` keeps the order in which `METHODS` is written, so moving an entry there moves
  // its row on paper. Entries with null are dropped here.
  const methods = Object.entries(METHODS).flatMap(([type, place]) => (place ? { place, record: recordOf(type) } : []));
  const rows = methods.filter(({ place }) => place === "row").map(({ record }) => record);
  // Parts stay out of the sum because their row already holds them: with 2000 present and 1000 not
  // present, CARDS has 3000, and adding all three would give 6000. Custom types have no such row
  // and are added one by one. Methods marked null, such as BILLING, don't count.
  const total = sum([...rows, ...custom].map((record) => record.TOTAL_COLLECTED ?? 0));
  slip.feed(3).print(["PAYMENTS", ""], heading).row("Total Collected", added(total), bold);
  for (const { place, record } of methods) printPaymentMethod(slip, record, place === "part");
  for (const record of custom) printPaymentMethod(slip, record);
}

function printPaymentMethod(slip: Slip, record: PaymentMethodRecord, isSubRow = false) {
  // A custom type has no entry in the list of names, so its own `PAYMENT_TYPE` is printed.
  const name = TICKET_PAYMENT_TYPES[record.PAYMENT_TYPE] ?? record.PAYMENT_TYPE;
  // A part is set in by two blanks, a row by one, which shows on paper what belongs to what.
  const label = `${isSubRow ? "  " : " "}${name} (${record.PAYMENT_COUNT ?? 0})`;
  slip.row(label, added(record.TOTAL_COLLECTED), { indent: 1 });
}

function printDiscounts(slip: Slip, { BREAKDOWN }: DiscountSummary) {
  const discounts = BREAKDOWN ?? [];
  // Added up from the breakdown, not taken from the discounts of the sales section, so it agrees
  // with the rows below it.
  const total = sum(discounts.map(({ AMOUNT_DISCOUNT }) => AMOUNT_DISCOUNT ?? 0));
  slip.feed(3).print(["DISCOUNTS", ""], heading).row("Total Discounts", added(total), bold);
  for (const { NAME, AMOUNT_DISCOUNT } of discounts) slip.row(` ${NAME ?? ""}`, added(AMOUNT_DISCOUNT), { indent: 1 });
  slip.feed(3);
}

const bold = { bold: true };
const heading = { bold: true, underline: true };

// The blank stands where the other has its bracket, so that all last digits are in line.
const added = (cents?: Cents) => `${toDollars(cents, true)} `;
/**
 * The bracket marks a sum that is taken away, and fills the place where `added` has its blank.
 */
const taken = (cents?: Cents) => `(${toDollars(cents, true)})`;
