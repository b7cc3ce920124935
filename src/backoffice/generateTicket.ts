import type { TicketPayload } from "@/records/checkout";
import type { TicketRecord } from "@/records/tickets";
import { asyncTimeout } from "@/values/wait";
import { lookUpTicket } from "./lookUp";
import { askTickets, fetchPlatform, fetchProduct, sendSigned } from "./tickets";

/** By `UNIQUE_ID`, the last try to make its ticket; null once that has ended. Whatever came back, the ticket may be there. */
const tries = new Map<string, Promise<TicketRecord | null> | null>();

/**
 * Makes a ticket, once. Of a `UNIQUE_ID` that comes again, one back office makes a second ticket, and another refuses it: so
 * the ticket is looked up before. Where it may have been sent before a restart, the caller says that it `mayExist`.
 */
export function generateTicket(payload: Partial<TicketPayload>, mayExist = false): Promise<TicketRecord> {
  const { UNIQUE_ID } = payload;
  if (!UNIQUE_ID) return make(payload);
  const last = tries.get(UNIQUE_ID);
  // One that is still on its way may arrive any moment, or never.
  const find = async () => (await lookUpTicket(UNIQUE_ID)) ?? (last && Promise.race([last, asyncTimeout(5000)]));
  const made = mayExist || last !== undefined ? find().then((found) => found ?? make(payload)) : make(payload);
  const end = made.catch(() => null);
  tries.set(UNIQUE_ID, end);
  end.then(() => tries.get(UNIQUE_ID) === end && tries.set(UNIQUE_ID, null));
  return made;
}

const make = (payload: Partial<TicketPayload>) =>
  sendSigned(payload, (body) =>
    askTickets<TicketRecord>("tickets", "POST", { ...body, TYPE: fetchProduct(), PLATFORM: fetchPlatform() }),
  );
