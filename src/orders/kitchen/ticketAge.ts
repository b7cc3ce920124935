import type { Time } from "@/records/common";
import type { KitchenTicket } from "@/store/kitchenTickets";

/** How many seconds ago the ticket was made, or what it took. A table's ticket goes by the send that its card shows. */
export function ageOf(ticket: KitchenTicket, now: Time): number {
  const batch = ticket.BATCHES?.find(({ ID }) => ID === ticket.BATCH_ID);
  if (batch) return ((batch.DATE_COMPLETED || now) - batch.DATE_CREATED) / 1000;
  const { DATE_CREATED, DATE_CLOSED, DATE_COMPLETED } = ticket;
  const end = DATE_CLOSED && DATE_COMPLETED ? Math.max(DATE_CLOSED, DATE_COMPLETED) : now;
  return (end - DATE_CREATED) / 1000;
}

/** 75 minutes are "75:00". A device whose clock is behind starts with "0:00". */
export function formatAge(age: number): string {
  const seconds = Math.max(0, Math.floor(age));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}
