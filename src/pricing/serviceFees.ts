import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { DELIVERY_FEE_TYPE } from "@/records/lineTypes";
import type { ServiceFee } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { sumOf } from "@/values/sum";
import { fetchCustomLineItem } from "./lines";

export const isServiceFee = (line: Pick<LineItem, "TYPE" | "NOTES">): boolean =>
  line.TYPE === DELIVERY_FEE_TYPE && line.NOTES === "Service Fee";

interface FeeBase {
  /** The ticket's order type. */
  type: number | null;
  isTaxed: boolean;
  /** What is due, with tax and before. */
  total: Cents;
  amount: Cents;
  /** Paid with a reward: no fee is taken of it. */
  reward: Cents;
}

/** The fees that a ticket gets, each with its line. */
export function getServiceFees(
  fees: ServiceFee[] | null | undefined,
  { type, isTaxed, total, amount, reward }: FeeBase,
): { fee: ServiceFee; line: LineItem }[] {
  const taxedBase = Math.max(total - reward, 0);
  const untaxedBase = Math.max(amount - reward, 0);
  return (fees ?? [])
    .filter((fee) => isForType(fee, type))
    .filter((fee) => !(fee.MIN_AMOUNT > 0 && fee.MIN_AMOUNT > untaxedBase))
    .filter((fee) => !(fee.MAX_AMOUNT > 0 && fee.MAX_AMOUNT < untaxedBase))
    .map((fee) => {
      const base = fee.IS_PRE_TAX ? untaxedBase : taxedBase;
      const cents = fee.TYPE === "PERCENT" ? roundCents((base * fee.AMOUNT) / 100) : fee.AMOUNT;
      const tax = fee.RATE && isTaxed ? roundCents((cents * fee.RATE) / 100) : 0;
      const line = fetchCustomLineItem(cents, fee.NAME, DELIVERY_FEE_TYPE, {
        OBJECT_ID: fee.UNIQUE_ID,
        AMOUNT_FEES: cents,
        AMOUNT_TAX: tax,
        TOTAL: cents + tax,
        NOTES: "Service Fee",
      });
      return { fee, line };
    })
    .filter(({ line }) => line.AMOUNT !== 0);
}

/** What earlier payments of a split checkout have carried of the service fees. */
export const getPaidServiceFees = (sources: Pick<PaymentSource, "ITEMS">[]): Cents =>
  sumOf(sources, (source) => source.ITEMS?.find(isServiceFee)?.TOTAL);

const isForType = (fee: ServiceFee, type: number | null) =>
  !fee.DATE_ARCHIVED &&
  fee.TICKET_TYPES?.some((entry) => !entry.DATE_ARCHIVED && entry.TICKET_TYPE_ID === type && entry.ENABLED);
