import type { Cents } from "@/records/common";

export const sum = <Item>(items: readonly Item[], amount: (item: Item) => Cents | null | undefined): Cents =>
  items.reduce((total, item) => total + (amount(item) ?? 0), 0);

/** In proportion, and never more than a weight: each part is the step between two rounded running totals. */
export function spread(amount: Cents, weights: Cents[]): Cents[] {
  const whole = sum(weights, (weight) => weight) || 1;
  let [passed, given] = [0, 0];
  return weights.map((weight) => {
    passed += weight;
    const part = Math.round((amount * passed) / whole) - given;
    given += part;
    return part;
  });
}
