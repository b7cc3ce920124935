/*
 * Times how long a cart takes to be priced anew, and whether that grows in step with its lines.
 * `priceLines` prepares a cart outside the clock and returns only the repricing as work; `medians`
 * runs the works in turn and gives their times in the same order.
 */
import { updateCartItem } from "@/pricing/cart";
import { fetchLineItem, fetchLineItemSelection, fetchTicketDiscount } from "@/pricing/lines";
import type { TaxRate } from "@/records/menu";
import type { Figure } from "./run";

/** What every change of a cart costs: its lines with two taxes each, under a ticket discount. */
export default function benchPricing(): Figure[] {
  const [hundred = 0, fiveHundred = 0] = medians([priceLines(100), priceLines(500)]);
  // Five times the lines would cost five times as much if each line cost the same, so a goal of 6
  // leaves a fifth for overhead.
  return [
    { what: "price 100 lines", measured: hundred, goal: 2, unit: "ms" },
    { what: "price 500 lines, beside 100", measured: fiveHundred / hundred, goal: 6, unit: "times" },
  ];
}

function priceLines(count: number): () => void {
  const rates: TaxRate[] = [5, 7.25].map((RATE, ID) => ({ ID, NAME: "Tax", RATE, IS_INCLUSIVE: 0, IS_DEFAULT: 0 }));
  const modifier = { ID: 1, NAME: "Milk", TYPE: 0, SEQ: 1 };
  const items = Array.from({ length: count }, (_, index) =>
    fetchLineItem({
      product: { ID: index, NAME: "Latte", PRICE: 300 + index },
      selections: [fetchLineItemSelection({ modifier, option: { ID: 2, NAME: "Oat", PRICE: 70 }, rates })],
      quantity: 1 + (index % 3),
      rates,
    }),
  );
  const discounts = [fetchTicketDiscount({ discount: { ID: 1, TYPE: 1, CONTENT: 10 } })];
  // Priced once beforehand, so that the timed call gets a cart as an earlier change left it.
  const cart = updateCartItem({ items, discounts });
  return () => updateCartItem(cart);
}

/** In milliseconds. The works take turns, so that a busy moment meets them all. */
function medians(works: (() => void)[]): number[] {
  const rounds = Array.from({ length: 600 }, () =>
    works.map((work) => {
      const start = performance.now();
      work();
      return performance.now() - start;
    }),
  );
  // The first 200 rounds only let the engine compile the code. Of the 400 left, index 200 is the
  // upper of the two middle times.
  const warm = rounds.slice(200);
  return works.map((_, index) => warm.map((round) => round[index]!).sort((a, b) => a - b)[warm.length / 2]!);
}
