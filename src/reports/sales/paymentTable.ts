import type { PaymentMethodRecord, PaymentMethods } from "@/records/reports";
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

/** One that names a figure is listed only where that isn't 0. */
type Method = [label: string, key: string, needs?: keyof PaymentMethodRecord];

const FIGURES = ["TOTAL_COLLECTED", "REFUND_AMOUNT", "NET_PAYMENT", "PROCESSING_FEES", "NET_TOTAL"] as const;

/** What each way of paying brought. `withParts`: the cards, gift cards and receivables have theirs below them. */
export function paymentRows(methods: PaymentMethods, withParts: boolean): object[] {
  const records = methods.PAYMENT_METHOD_RECORDS ?? {};
  const custom = Object.values(methods.CUSTOM_TYPE_BREAKDOWN ?? {});
  const row = ([TYPE, key, needs]: Method) => (needs && !records[key]?.[needs] ? [] : [{ ...records[key], TYPE }]);
  const parts = (...some: Method[]) => (withParts ? some.flatMap(row).map((one) => ({ ...one, ...secondary })) : []);
  const { PAYDOWN } = records;
  return [
    ...row(["Cash", "CASH"]),
    ...row(["Check", "CHECK", "NET_TOTAL"]),
    ...row(["Cards", "CARDS"]),
    ...parts(
      ["Card Present", "CARD_PRESENT"],
      ["Card Not Present", "CARD_NOT_PRESENT"],
      ["Payout Fees", "BANK_PAYOUT", "PROCESSING_FEES"],
    ),
    ...row(["Gift Cards", "GIFT_CARDS"]),
    ...parts(["Digital Cards", "E_GIFT_CARD"], ["Physical Cards", "GIFT_CARD"]),
    ...row(["Loyalty Rewards", "REWARD"]),
    { ...addUp(custom, FIGURES), TYPE: "Custom Types" },
    ...custom.map((record) => ({ ...record, TYPE: record.PAYMENT_TYPE, ...secondary })),
    ...row(["Net Accounts Receivable", "NET_AR", "NET_TOTAL"]),
    ...parts(["Billing Accounts", "BILLING", "NET_TOTAL"], ["Invoicing", "INVOICE", "NET_TOTAL"]),
    { ...methods.TOTALS, TYPE: "All Payments", ...bold },
    ...(PAYDOWN && Number(PAYDOWN.NET_TOTAL) > 0
      ? [{ ...nullifyIgnoredColumns(PAYDOWN, ["NET_TOTAL"]), TYPE: "Loan Paydown", ...negative }]
      : []),
  ];
}

const nullifyIgnoredColumns = (record: object, kept: string[]) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, kept.includes(key) ? value : null]));
