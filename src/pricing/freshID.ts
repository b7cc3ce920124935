import type { LineItem, TicketDiscount } from "@/records/tickets";
import { randomId } from "@/values/ids";

/** An id for a new line or discount of a ticket. Stored ones carry the back office's, which could be drawn as well. */
export function freshID({ items, discounts }: { items: LineItem[]; discounts: TicketDiscount[] }): number {
  const taken = new Set([...items, ...discounts].map(({ ID }) => ID));
  let id = randomId();
  while (taken.has(id)) id = randomId();
  return id;
}
