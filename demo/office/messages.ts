import type { Time } from "@/records/common";
import type { Database } from "./database";
import type { Office } from "./office";

/** A text message or an e-mail that the back office sent. */
export interface Message {
  ID: number;
  /** A phone number, "1" and ten digits, or an e-mail address. */
  TO: string;
  CONTENT: string;
  DATE_CREATED: Time;
}

export const messageTables = (db: Database) => ({ messages: db.table<Message>("messages", []) });

/** Nothing leaves this machine: what would be sent is kept, and shown at /messages once its time has come. */
export function sendMessage(office: Office, TO: string, CONTENT: string, DATE_CREATED = Date.now()): void {
  office.messages.put({ ID: office.db.next("message"), TO, CONTENT, DATE_CREATED });
}
