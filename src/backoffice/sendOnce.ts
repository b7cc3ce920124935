import { isRefusal } from "./transport";

/** What is kept from one try to the next, for a request that must not be done twice. It starts empty. */
export interface Doubt<Outcome = unknown> {
  trace?: Attempt<Outcome>["trace"];
}

interface Attempt<Outcome> {
  send: () => Promise<Outcome>;
  /** Reads whether it was done although it has failed, and gives what `send` would have. Rejects when nobody knows. */
  trace: () => Promise<Outcome | null | false>;
  /**
   * When a line breaks, a network layer may send a request again by itself, and the back office then refuses what it has
   * just done: so a refusal is traced, too. Not where another device's work would look like this one's, and money would
   * be handed out for it.
   */
  isRefusalFinal?: boolean;
}

/** Nobody knows whether it was done: its reply is lost or still to come, and its record can't be read. */
export class Unconfirmed extends Error {}

/**
 * Sends it, unless an earlier try turns out to have done the work: then that one's outcome is the answer. A try without
 * an answer stays in doubt even when it has left no trace yet, since it may still arrive.
 */
export async function sendOnce<Outcome>(
  doubt: Doubt<Outcome>,
  prepare: () => Attempt<Outcome> | Promise<Attempt<Outcome>>,
): Promise<Outcome> {
  const outcome = (await traceDoubt(doubt)) || (await attempt(doubt, await prepare()));
  doubt.trace = undefined; // the same may be meant again
  return outcome;
}

async function attempt<Outcome>(doubt: Doubt<Outcome>, { send, trace, isRefusalFinal }: Attempt<Outcome>) {
  try {
    return await send();
  } catch (failure) {
    if (isRefusal(failure)) return (!isRefusalFinal && (await trace().catch(() => null))) || Promise.reject(failure);
    doubt.trace = trace;
    return (await traceDoubt(doubt)) || Promise.reject(failure);
  }
}

const traceDoubt = <Outcome>({ trace }: Doubt<Outcome>) =>
  trace?.().catch((cause) => Promise.reject(new Unconfirmed("Nobody knows whether it was done", { cause })));
