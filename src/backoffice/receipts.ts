// The printers of receipt templates, their links and their drawers' routes. Replies say nothing that counts: the back
// office tells every device of a change, this one included.
import { request } from "./request";

export type ReceiptFamily = "printers" | "devices" | "drawers";

/** Without an id it is a new one. */
export const saveReceiptRecord = (family: ReceiptFamily, id: number | undefined, fields: object) =>
  id === undefined
    ? request(`receipts/${family}`, "POST", fields)
    : request(`receipts/${family}/${id}`, "PATCH", fields);

export const archiveReceiptRecord = (family: ReceiptFamily, id: number) =>
  request(`receipts/${family}/${id}`, "DELETE");
