import type { Cents } from "@/records/common";

/** An amount that another device has sent. Throws for anything but whole cents from 0, below the $100,000 of typed ones. */
export function toCents(value: unknown): Cents {
  if (!Number.isInteger(value) || Number(value) < 0 || Number(value) >= 100_000_00)
    throw new Error(`Not an amount: ${value}`);
  return Number(value);
}
