import { FIRST_CURSOR, type Time } from "@/records/common";
import type { TicketRecord, TicketSearchFilter } from "@/records/tickets";
import { listOf } from "./fillGaps";
import { request } from "./request";
import { askTickets } from "./tickets";

// How a ticket moves through the kitchen. Nothing here changes the store: the back office tells every device, this one
// included, what has become of the ticket.

// A ticket is named by its `UNIQUE_ID`, its lines by their `ID`s.
const change = (method: "PATCH" | "POST" | "DELETE") => (ticket: string, lines: number[]) =>
  askTickets(`tickets/${ticket}/lines`, method, { ITEMS: lines });

export const startLineItems = change("PATCH");
export const completeLineItems = change("POST");
/** As if nobody had touched them. */
export const resetLineItems = change("DELETE");

export const startLineItem = (ticket: string, line: number) => startLineItems(ticket, [line]);
export const completeLineItem = (ticket: string, line: number) => completeLineItems(ticket, [line]);
export const resetLineItem = (ticket: string, line: number) => resetLineItems(ticket, [line]);

/** Takes lines of a completed ticket back to work. */
export const reopenLineItems = (ticket: string, lines: number[]) =>
  request(`tickets/${ticket}/reset`, "POST", { ITEMS: lines });

/** Completes lines of any tickets. On the expo screen the tickets leave the kitchen, too. */
export const completeAllLineItems = (lines: number[], isExpo: boolean) =>
  request("tickets/complete/all", "POST", { ITEMS: lines, EXPO: isExpo });

/** The ticket is put together and leaves the kitchen. */
export const closeTicket = (ticket: string) => request(`tickets/${ticket}/expo`, "POST", {});

/** This device's station makes these lines. */
export const claimLineItems = ({ ID }: TicketRecord, lines: number[]) =>
  request(`tickets/${ID}/items/claim`, "PATCH", { ITEMS: lines });

/** Somebody has looked at it. */
export const markViewed = ({ ID }: TicketRecord) => request(`tickets/${ID}/view`, "POST", {});

/**
 * Those that the kitchen has got since then, whatever has become of them, the newest first. Each back office pages a search
 * by date in its own way, from the newest ticket down or from the oldest up, or sends all of them every time.
 */
export async function fetchTicketsSince(time: Time): Promise<TicketRecord[]> {
  const found = new Map<number, TicketRecord>();
  /** Says whether that has brought anything new. */
  const read = async (VALUE: Time, cursor: number) => {
    const DATE_SENT: TicketSearchFilter["DATE_SENT"] = [
      { RANGE: "AFTER", KEY: "Tickets.DATE_SENT", VALUE },
      { ASC: "Tickets.ID" },
    ];
    const ADVANCED: TicketSearchFilter = { TICKET_TYPE_ID: [], PLATFORM: [], DATE_SCHEDULED: [], DATE_SENT };
    const path = `tickets/filter/search/${cursor}`;
    const page = await listOf(request<TicketRecord[]>(path, "POST", { SEARCH: "", ADVANCED }));
    const before = found.size;
    for (const ticket of page) found.set(ticket.ID, ticket);
    return found.size > before;
  };
  const newest = () => found.get(Math.max(...found.keys()))!;
  if (!(await read(time, FIRST_CURSOR))) return [];
  while (await read(time, Math.min(...found.keys())));
  // Whatever was made after the newest one was sent after that, too.
  while (await read(Math.max(time, newest().DATE_CREATED - 1), FIRST_CURSOR));
  return [...found.values()].sort((a, b) => b.ID - a.ID);
}

/** The latest ones, also those that are paid and gone from the open tickets. */
export const fetchCompletedTickets = (count: number) =>
  listOf(request<TicketRecord[]>(`tickets/completed/${count}`, "GET", undefined, { isLong: true }));
