import { lookUpTicket } from "@/backoffice/lookUp";
import { isRefusal } from "@/backoffice/transport";
import type { TicketRecord } from "@/records/tickets";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";

/** Nobody knows whether it was done: its reply is lost or still to come, and the ticket can't tell. */
export class Unconfirmed extends Error {}

/** What the reply would have said, read off the ticket as it is now. Null: it wasn't done. */
type Trace<Outcome> = (now: TicketRecord) => Outcome | null;

interface Change<Outcome> {
  /** Changes of one name on one ticket wait for each other's outcome. */
  name: string;
  send: () => Promise<Outcome>;
  trace: Trace<Outcome>;
}

const memory = perStore(() => ({ running: new Set<string>(), doubts: new Map<string, Trace<unknown>>() }));

/**
 * Sends a change that moves a ticket's money, and must not happen twice. When no answer comes, the ticket tells whether
 * it was done. When that can't be read either, it fails as `Unconfirmed`, and the next try reads the ticket first: if
 * the earlier change was done, that one's outcome is the answer, and nothing is sent.
 */
export const moveMoneyOnce =
  <Outcome>(ticket: TicketRecord, { name, send, trace }: Change<Outcome>): Thunk<Promise<Outcome>> =>
  async (_, getState) => {
    const { running, doubts } = memory(getState);
    const key = `${name} ${ticket.ID}`;
    const settle = async () => {
      const now = await lookUpTicket(ticket.UNIQUE_ID).catch(() => null);
      if (!now) throw new Unconfirmed(key);
      const outcome = (doubts.get(key) as Trace<Outcome>)(now);
      doubts.delete(key);
      return outcome;
    };
    const attempt = async () => {
      try {
        return await send();
      } catch (failure) {
        if (isRefusal(failure)) throw failure;
        doubts.set(key, trace);
        return (await settle()) ?? Promise.reject(failure);
      }
    };
    if (running.has(key)) throw new Unconfirmed(key);
    running.add(key);
    try {
      return (doubts.has(key) ? await settle() : null) ?? (await attempt());
    } finally {
      running.delete(key);
    }
  };
