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
import { TICKET_PAYMENT_TYPES } from "@/records/tickets";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { Slip } from "./Slip";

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
  printSalesSummary(slip, sales.TIMESPAN?.[0] ?? {});
  printPaymentMethods(slip, sales.PAYMENT_METHODS ?? {});
  printDiscounts(slip, discounts);
  return slip.feed(3).cut();
}

function printSalesSummary(slip: Slip, figures: Partial<SalesFigures>) {
  slip.print(["SALES", ""], heading);
  slip.row("Gross Sales", added(figures.GROSS_SALES), bold).row(" Discounts", taken(figures.DISCOUNTS)).feed();
  slip.row("Net Sales", added(figures.NET_SALES), bold).row(" Taxes", added(figures.TAXES));
  slip.row(" Tips", added(figures.TIPS)).row(" Fees", added(figures.FEES_COLLECTED)).feed();
  slip.row("Total Collected", added(figures.TOTAL_COLLECTED), bold).row(" Refunds", taken(figures.REFUNDS));
  slip.row(" Processing Fees", taken(figures.PROCESSING_FEES)).feed();
  slip.row("Net Total", added(figures.NET_TOTAL), bold);
}

/** The ways of paying, each with those that it sums up. */
const METHODS = {
  CASH: [],
  CARDS: ["CARD_PRESENT", "CARD_NOT_PRESENT"],
  BANK_PAYOUT: [],
  GIFT_CARDS: ["GIFT_CARD", "E_GIFT_CARD"],
  REWARD: [],
};

function printPaymentMethods(slip: Slip, { PAYMENT_METHOD_RECORDS, CUSTOM_TYPE_BREAKDOWN }: PaymentMethods) {
  const recordOf = (PAYMENT_TYPE: string) =>
    PAYMENT_METHOD_RECORDS?.[PAYMENT_TYPE] ?? { PAYMENT_TYPE, PAYMENT_COUNT: 0, TOTAL_COLLECTED: 0 };
  const custom = Object.values(CUSTOM_TYPE_BREAKDOWN ?? {});
  const total = sum([...Object.keys(METHODS).map(recordOf), ...custom].map((record) => record.TOTAL_COLLECTED ?? 0));
  slip.feed(3).print(["PAYMENTS", ""], heading).row("Total Collected", added(total), bold);
  for (const [method, parts] of Object.entries(METHODS)) {
    printPaymentMethod(slip, recordOf(method));
    for (const part of parts) printPaymentMethod(slip, recordOf(part), true);
  }
  for (const record of custom) printPaymentMethod(slip, record);
}

function printPaymentMethod(slip: Slip, record: PaymentMethodRecord, isSubRow = false) {
  const name = TICKET_PAYMENT_TYPES[record.PAYMENT_TYPE] ?? record.PAYMENT_TYPE;
  const label = `${isSubRow ? "  " : " "}${name} (${record.PAYMENT_COUNT ?? 0})`;
  slip.row(label, added(record.TOTAL_COLLECTED), { indent: 1 });
}

function printDiscounts(slip: Slip, { BREAKDOWN }: DiscountSummary) {
  const discounts = BREAKDOWN ?? [];
  const total = sum(discounts.map(({ AMOUNT_DISCOUNT }) => AMOUNT_DISCOUNT ?? 0));
  slip.feed(3).print(["DISCOUNTS", ""], heading).row("Total Discounts", added(total), bold);
  for (const { NAME, AMOUNT_DISCOUNT } of discounts) slip.row(` ${NAME ?? ""}`, added(AMOUNT_DISCOUNT), { indent: 1 });
  slip.feed(3);
}

const bold = { bold: true };
const heading = { bold: true, underline: true };

// The blank stands where the other has its bracket, so that all last digits are in line.
const added = (cents?: Cents) => `${toDollars(cents, true)} `;
const taken = (cents?: Cents) => `(${toDollars(cents, true)})`;
