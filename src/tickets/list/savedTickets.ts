import { officeTime } from "@/backoffice/officeTime";
import type { OfflineTicket } from "@/records/checkout";
import type { Time } from "@/records/common";
import { isUnpaid, type TicketRecord } from "@/records/tickets";
import { isQueued } from "@/store/actions/tickets/queuedSales";
import { startOfBusinessDay } from "@/values/businessDay";

export const SAVED_TICKET_TABS = {
  ASAP: { label: "ASAP", value: "ASAP" },
  SCHEDULED: { label: "Scheduled", value: "SCHEDULED" },
  PAST: { label: "Past", value: "PAST" },
} as const;

export type SavedTicketTab = keyof typeof SAVED_TICKET_TABS;

interface Filter {
  /** Sales that were paid here without a connection. */
  queue: OfflineTicket[];
  /** Those on which the tickets were made. None: all. */
  devices?: number[];
  /** Without one, dates don't count. */
  tab?: SavedTicketTab | null;
  now?: Time;
}

/** The tickets that a cart can go on with. Those of tables, and those that a checkout has made, aren't among them. */
export function filterSavedTickets(tickets: TicketRecord[], { queue, devices = [], tab, now = officeTime() }: Filter) {
  const today = startOfBusinessDay(now);
  return tickets.filter(
    (ticket) =>
      ticket.TICKET_TYPE_TYPE !== "TABLE" &&
      !ticket.FROM_CHECKOUT &&
      isUnpaid(ticket) &&
      !isQueued(queue, ticket) &&
      (devices.length === 0 || devices.some((id) => id === ticket.DEVICE_ID)) &&
      (!tab || tabOf(ticket, today) === tab),
  );
}

function tabOf({ DATE_SCHEDULED, DATE_CREATED }: TicketRecord, today: number): SavedTicketTab | null {
  const day = startOfBusinessDay(DATE_SCHEDULED || DATE_CREATED);
  if (day < today) return "PAST";
  if (DATE_SCHEDULED) return "SCHEDULED";
  return day === today ? "ASAP" : null;
}

/** The ids that the setting `SAVED_TICKET_DEVICE_ID` holds. Whatever is no list counts as an empty one. */
export function readDeviceFilter(setting: unknown): number[] {
  try {
    const ids: unknown = JSON.parse(String(setting));
    return Array.isArray(ids) ? ids : [];
  } catch {
    return [];
  }
}
