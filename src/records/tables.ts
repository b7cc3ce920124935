import type { Time } from "./common";

export interface DiningTable {
  ID: number;
  UNIQUE_ID: string;
  NAME: string;
}

/** A party's tab at a table. A table is free when no open check names it. */
export interface Check {
  ID: number;
  TABLE_ID: number;
  TICKET_ID: number;
  EMPLOYEE_ID: number;
  TICKETS: { ID: number }[];
  /** Null while open. */
  DATE_CLOSED: Time | null;
  DATE_VOIDED: Time | null;
}
