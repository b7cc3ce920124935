import type { Product } from "@/records/menu";
import { sumOf } from "@/values/sum";
import type { Demo } from "../demo/server";

/**
 * Counts what the kitchen gets of a product from now on, each send anew. The stock doesn't tell: of a line that is sent
 * again, it loses only what has been added.
 */
export function watchKitchen({ office: { tickets } }: Demo, { ID }: Product): () => number {
  const known = new Set(tickets.list().flatMap(({ BATCHES }) => BATCHES.map((batch) => batch.ID)));
  const put = tickets.put.bind(tickets);
  let made = 0;
  tickets.put = (ticket) => {
    const sent = ticket.ITEMS.filter(({ BATCH_ID }) => BATCH_ID != null && !known.has(BATCH_ID));
    made += sumOf(sent, ({ OBJECT_ID, QUANTITY }) => (Number(OBJECT_ID) === ID ? QUANTITY : 0));
    for (const batch of ticket.BATCHES) known.add(batch.ID);
    return put(ticket);
  };
  return () => made;
}
