/*
 * Builds the rows and columns of the payment table that several reports share. The fixed ROWS map
 * decides which methods appear, in what order and under what label, and the reply only fills in
 * the figures. Custom payment types are first added up into one record, so that they pass through
 * the same loop as the rest, and are then listed singly below it. The total comes after all of
 * these, and a loan paydown, if there is one, comes last.
 */
import type { PaymentMethodRecord, PaymentMethods } from "@/records/reports";
import type { PaymentType } from "@/records/tickets";
import { addUp, bold, deduction, money, negative, plain, secondary, subtotal } from "../frame/cells";

/** `collected`: what the first figure is called. */
export const paymentColumns = (collected: string) => [
  plain("", "TYPE"),
  money(collected, "TOTAL_COLLECTED", 200),
  deduction("(Refund Amount)", "REFUND_AMOUNT", 200),
  money("Net Payment", "NET_PAYMENT", 200),
  deduction("(Processing)", "PROCESSING_FEES", 200),
  subtotal("Net Total", "NET_TOTAL", 200),
];

/**
 * A null in place of a Row means that the method is known but never shown.
 */
interface Row {
  label: string;
  /** It is counted in the row above it. */
  isPart?: true;
  /** Where this figure is 0, the row is left out. */
  needs?: keyof PaymentMethodRecord;
}

/** In the order of the rows. */
const ROWS: Record<PaymentType | "CARDS" | "BANK_PAYOUT" | "GIFT_CARDS" | "NET_AR" | "INVOICE", Row | null> = {
  CASH: { label: "Cash" },
  CHECK: { label: "Check", needs: "NET_TOTAL" },
  CARDS: { label: "Cards" },
  CARD_PRESENT: { label: "Card Present", isPart: true },
  CARD_NOT_PRESENT: { label: "Card Not Present", isPart: true },
  BANK_PAYOUT: { label: "Payout Fees", isPart: true, needs: "PROCESSING_FEES" },
  GIFT_CARDS: { label: "Gift Cards" },
  E_GIFT_CARD: { label: "Digital Cards", isPart: true },
  GIFT_CARD: { label: "Physical Cards", isPart: true },
  REWARD: { label: "Loyalty Rewards" },
  CUSTOM_TYPE: { label: "Custom Types" },
  NET_AR: { label: "Net Accounts Receivable", needs: "NET_TOTAL" },
  BILLING: { label: "Billing Accounts", isPart: true, needs: "NET_TOTAL" },
  INVOICE: { label: "Invoicing", isPart: true, needs: "NET_TOTAL" },
  BALANCE: null,
};

/**
 * The fields summed for the custom types. They are the same ones that paymentColumns shows, so a
 * new money column needs its field here too.
 */
const FIGURES = ["TOTAL_COLLECTED", "REFUND_AMOUNT", "NET_PAYMENT", "PROCESSING_FEES", "NET_TOTAL"] as const;

/** What each way of paying brought. `withParts`: the cards, gift cards and receivables have theirs below them. */
export function paymentRows(methods: PaymentMethods, withParts: boolean): object[] {
  // Without a breakdown this is empty, and only the "Custom Types" row itself remains.
  const custom = Object.values(methods.CUSTOM_TYPE_BREAKDOWN ?? {});
  // The sum is set after the spread, so it replaces any CUSTOM_TYPE record that came with the
  // reply.
  const records: Record<string, Partial<PaymentMethodRecord> | undefined> = {
    ...methods.PAYMENT_METHOD_RECORDS,
    CUSTOM_TYPE: addUp(custom, FIGURES),
  };
  const rows = Object.entries(ROWS).flatMap(([method, row]) => {
    const record = records[method];
    // A row with `needs` also goes when its whole record is missing. One without it stays with
    // empty figures: cash shows even if nobody paid with it, but checks with a NET_TOTAL of 0
    // don't. A negative figure keeps the row.
    if (!row || (row.isPart && !withParts) || (row.needs && !record?.[row.needs])) return [];
    // Custom types are listed by name whatever `withParts` says, since they come from the reply
    // and not from ROWS.
    const names = method === "CUSTOM_TYPE" ? custom : [];
    return [
      { ...record, TYPE: row.label, ...(row.isPart && secondary) },
      ...names.map((one) => ({ ...one, TYPE: one.PAYMENT_TYPE, ...secondary })),
    ];
  });
  // PAYDOWN has no entry in ROWS, so the loop above passes it over and it is handled by hand. It
  // shows only with a NET_TOTAL above 0, and below the total.
  const { PAYDOWN } = records;
  return [
    ...rows,
    { ...methods.TOTALS, TYPE: "All Payments", ...bold },
    ...(PAYDOWN && Number(PAYDOWN.NET_TOTAL) > 0
      ? [{ ...nullifyIgnoredColumns(PAYDOWN, ["NET_TOTAL"]), TYPE: "Loan Paydown", ...negative }]
      : []),
  ];
}

/**
 * The other keys stay but hold null: { NET_PAYMENT: 500, NET_TOTAL: 300 } with NET_TOTAL kept
 * gives { NET_PAYMENT: null, NET_TOTAL: 300 }.
 */
const nullifyIgnoredColumns = (record: object, kept: string[]) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, kept.includes(key) ? value : null]));
