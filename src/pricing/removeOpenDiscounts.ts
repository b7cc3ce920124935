import type { TicketDiscount } from "@/records/tickets";

/** Takes discounts off a list, in place. What has been paid stays. */
export function removeOpenDiscounts(
  discounts: TicketDiscount[],
  isUnwanted: (discount: TicketDiscount) => boolean,
): void {
  const kept = discounts.filter((discount) => discount.DATE_PAYED || !isUnwanted(discount));
  discounts.splice(0, discounts.length, ...kept);
}
