// Much of the register's work goes on behind the cashier's back, with no promise to await. A test that imports this file
// has its requests counted, and can wait for them instead of for a time that a busy machine will overrun.
import { ignore } from "@/values/ignore";

const { setTimeout } = globalThis;
const underWay = new Set<Promise<unknown>>();

/** For a test that brings a `fetch` of its own. */
export const counting =
  (fetch: typeof globalThis.fetch): typeof fetch =>
  (address, init) => {
    const reply = fetch(address, init);
    const read = reply.then((response) => response.clone().text()).catch(ignore);
    underWay.add(read);
    read.then(() => underWay.delete(read));
    return reply;
  };

globalThis.fetch = counting(globalThis.fetch);

/** Until every request has had its answer or its failure, also those that the answers led to. */
export async function allAnswered(): Promise<void> {
  do {
    await Promise.all(underWay);
    await new Promise((resolve) => setTimeout(resolve, 1));
  } while (underWay.size > 0);
}
