import type { Office } from "./office";

/** Nothing leaves this machine: what would be sent is kept, and shown at /messages. */
export function sendMessage(office: Office, TO: string, CONTENT: string): void {
  office.messages.put({ ID: office.db.next("message"), TO, CONTENT, DATE_CREATED: Date.now() });
}
