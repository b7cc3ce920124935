// Which ticket sits at which table.
import type { Check } from "@/records/tables";
import type { TicketRecord } from "@/records/tickets";
import { type Call, Refusal } from "../call";
import { exampleTables } from "../seed/tables";
import type { Database } from "./database";
import type { Office } from "./office";

export const checkTables = (db: Database) => ({ checks: db.table<Check & { LOCATION_ID?: number }>("checks", []) });

/**
 * Keeps a ticket to one open check, and a table to one within its location. All three refusals
 * come before the put, so a refused ticket leaves no check behind.
 */
export function seat(office: Office, ticket: TicketRecord, TABLE_ID: number, EMPLOYEE_ID: number): Check {
  const { ID: TICKET_ID, LOCATION_ID } = ticket;
  if (!exampleTables.some(({ ID }) => ID === TABLE_ID)) throw new Refusal("TABLE_INVALID", "No such table");
  // Closed checks stay in the table. Without this filter, a table used once would count as taken
  // from then on.
  const open = office.checks.filter((check) => check.LOCATION_ID === LOCATION_ID && !check.DATE_CLOSED);
  if (open.some((check) => check.TICKET_ID === TICKET_ID)) throw new Refusal("TICKET_SEATED", "It is at a table");
  if (open.some((check) => check.TABLE_ID === TABLE_ID)) throw new Refusal("TABLE_TAKEN", "The table is taken");
  return office.checks.put({
    ID: office.db.next("check"),
    LOCATION_ID,
    TABLE_ID,
    TICKET_ID,
    EMPLOYEE_ID,
    TICKETS: [{ ID: TICKET_ID }],
    DATE_CLOSED: null,
    DATE_VOIDED: null,
  });
}

/** For a ticket that is paid, voided or gone. */
export function freeTable({ office, tell }: Pick<Call, "office" | "tell">, ticket: TicketRecord): void {
  // With no open check nothing is stored or told, so a second call for the same ticket is
  // harmless.
  const check = office.checks.find(({ TICKET_ID, DATE_CLOSED }) => TICKET_ID === ticket.ID && !DATE_CLOSED);
  if (!check) return;
  const DATE_VOIDED = ticket.DATE_VOIDED ?? null;
  // A voided check gets DATE_CLOSED too, which is what frees its table for `seat`. The put runs
  // before `tell`, being its argument.
  tell(
    DATE_VOIDED ? "CHECK_VOIDED" : "CHECK_CLOSED",
    office.checks.put({ ...check, DATE_CLOSED: Date.now(), DATE_VOIDED }),
  );
}
