import type { Cents } from "@/records/common";

/** An amount that another device has sent. Throws for anything but whole cents from 0. */
export function toCents(value: unknown): Cents {
  if (!Number.isSafeInteger(value) || Number(value) < 0) throw new Error(`Not an amount: ${value}`);
  return Number(value);
}
