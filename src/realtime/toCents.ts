import type { Cents } from "@/records/common";
import { isTooMuch } from "@/values/money";

/** An amount that another device has sent. Throws for anything but whole cents from 0. */
export function toCents(value: unknown): Cents {
  if (!Number.isInteger(value) || Number(value) < 0 || isTooMuch(Number(value)))
    throw new Error(`Not an amount: ${value}`);
  return Number(value);
}
