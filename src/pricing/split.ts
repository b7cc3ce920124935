import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import type { LineItem } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { getPaidAutoGratuity } from "./gratuity";
import { getPaidServiceFees } from "./serviceFees";
import { getItemTotalSum } from "./totals";

/** A sale that is paid line by line. */
export interface Bill {
  /** All that it sells, each with the `TOTAL` that is asked for it. */
  lines: LineItem[];
  serviceFee: Cents;
  gratuity: Cents;
  /** The payments so far, and what they leave to pay. */
  sources: PaymentSource[];
  due: Cents;
}

/** The lines less what the customer's points have paid: the dearest one, or a part of it. */
export function lessFreeItem(lines: LineItem[], sources: PaymentSource[]): LineItem[] {
  const reward = sources.find(({ TYPE }) => TYPE === "REWARD");
  const same = lines.filter(({ OBJECT_ID }) => reward && String(OBJECT_ID) === String(reward.CONTENT));
  const free = same.find(({ TOTAL }) => same.every((other) => other.TOTAL <= TOTAL));
  if (!free) return lines;
  const TOTAL = free.TOTAL - (reward?.AMOUNT ?? 0);
  return lines.flatMap((line) => (line !== free ? line : TOTAL > 0 ? { ...line, TOTAL } : []));
}

/** The lines that no payment has taken yet. */
export function getOpenLines({ lines, sources }: Bill): LineItem[] {
  const taken = new Set(sources.flatMap(({ ITEMS }) => ITEMS ?? []).map(({ ID }) => ID));
  return lines.filter(({ ID }) => !taken.has(ID));
}

interface Slices {
  serviceFeeSlice: Cents;
  autoGratuitySlice: Cents;
  /** The lines with both. */
  amount: Cents;
}

/**
 * What somebody pays for these lines. Whoever takes the last ones pays all that is left: the cents of rounding, a
 * donation, what a gift card fell short of.
 */
export function getSlices(bill: Bill, chosen: LineItem[]): Slices {
  const { serviceFee, gratuity, sources, due } = bill;
  if (chosen.length === getOpenLines(bill).length) {
    return {
      serviceFeeSlice: serviceFee - getPaidServiceFees(sources),
      autoGratuitySlice: gratuity && gratuity - getPaidAutoGratuity(sources),
      amount: due,
    };
  }
  const own = getItemTotalSum(chosen);
  const all = getItemTotalSum(bill.lines);
  const share = (whole: Cents) => (all > 0 ? roundCents((own * whole) / all) : 0);
  const serviceFeeSlice = share(serviceFee);
  const autoGratuitySlice = share(gratuity);
  return { serviceFeeSlice, autoGratuitySlice, amount: Math.min(own + serviceFeeSlice + autoGratuitySlice, due) };
}

/** What stands for the shares among a payment's `ITEMS`. They are on no ticket, and have these fields only. */
export function getSliceLines({ serviceFeeSlice, autoGratuitySlice }: Slices): LineItem[] {
  const shares: Partial<LineItem>[] = [
    ...(serviceFeeSlice > 0 ? [{ TYPE: "FEE", TOTAL: serviceFeeSlice, NOTES: "Service Fee" }] : []),
    ...(autoGratuitySlice > 0 ? [{ TYPE: "TIP", AMOUNT: autoGratuitySlice, NAME: "Auto-Gratuity" }] : []),
  ];
  return shares as LineItem[];
}
