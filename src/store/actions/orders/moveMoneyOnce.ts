import { type Doubt, sendOnce, Unconfirmed } from "@/backoffice/sendOnce";
import { fetchTicket } from "@/backoffice/tickets";
import { passRefusal } from "@/backoffice/transport";
import type { TicketRecord } from "@/records/tickets";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";

interface Change<Outcome> {
  /** Changes of one name on one ticket wait for each other's outcome. */
  name: string;
  send: () => Promise<Outcome>;
  /** What the reply would have said, read off the ticket as it is now and as it was before. Null: it wasn't done. */
  trace: (now: TicketRecord, before: TicketRecord) => Outcome | null | Promise<Outcome | null>;
}

const memory = perStore(() => ({ running: new Set<string>(), doubts: new Map<string, Doubt>() }));

/** `sendOnce` for a change that moves a ticket's money. Its doubt stays with the ticket, whichever view tries next. */
export const moveMoneyOnce =
  <Outcome>(ticket: TicketRecord, { name, send, trace }: Change<Outcome>): Thunk<Promise<Outcome>> =>
  async (_, getState) => {
    const { running, doubts } = memory(getState);
    const key = `${name} ${ticket.ID}`;
    if (running.has(key)) throw new Unconfirmed("An earlier try is still under way");
    const doubt = (doubts.get(key) ?? {}) as Doubt<Outcome>;
    doubts.set(key, doubt);
    running.add(key);
    try {
      return await sendOnce(doubt, async () => {
        // The view may be older than what another register has done.
        const before = (await fetchTicket(ticket.UNIQUE_ID).catch(passRefusal)) || ticket;
        const read = async () => trace(await fetchTicket(ticket.UNIQUE_ID), before);
        return { send, trace: read, isRefusalFinal: true };
      });
    } finally {
      running.delete(key);
    }
  };
