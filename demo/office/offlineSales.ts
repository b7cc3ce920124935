import type { OfflineTicket } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import type { Call } from "../call";
import type { Database } from "./database";

/** A sale as its register has logged it. The request that pays a saved order tells neither when nor by whom. */
type OfflineSale = { ID: string; TICKET_ID: number | null } & Pick<OfflineTicket, "DATE_CREATED" | "EMPLOYEE_ID">;

export const offlineTables = (db: Database) => ({ offlineSales: db.table<OfflineSale>("offlineSales", []) });

export function logOfflineSales({ office, record }: Call): void {
  const { tickets = [] } = record<{ tickets?: OfflineTicket[] }>("CONTENT");
  for (const { UNIQUE_ID, ID, DATE_CREATED, EMPLOYEE_ID } of tickets) {
    office.offlineSales.put({ ID: UNIQUE_ID, TICKET_ID: ID, DATE_CREATED, EMPLOYEE_ID });
  }
}

export const findOfflineSale = ({ office }: Call, { ID, UNIQUE_ID }: TicketRecord): OfflineSale | undefined =>
  office.offlineSales.get(UNIQUE_ID) ?? office.offlineSales.find(({ TICKET_ID }) => TICKET_ID === ID);
