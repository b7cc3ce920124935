import { isRefusal } from "@/backoffice/transport";

/** What a dialog keeps from one try to the next, for a request that must not be done twice. It starts empty. */
export interface Doubt {
  hasHappened?: Attempt["hasHappened"];
}

interface Attempt {
  send: () => Promise<void>;
  /** Finds out whether it was done although it has failed, and then goes on as `send` would have. */
  hasHappened: () => Promise<boolean>;
}

/** Sends it, unless an earlier try turns out to have done the work. Rejects when it isn't done, or nobody knows. */
export async function sendOnce(doubt: Doubt, prepare: () => Attempt | Promise<Attempt>): Promise<void> {
  if (await doubt.hasHappened?.()) return;
  const { send, hasHappened } = await prepare();
  try {
    await send();
  } catch (failure) {
    if (!isRefusal(failure)) doubt.hasHappened = hasHappened;
    // Also after a refusal: when a line breaks, a network layer may send a request again by itself, and the back office
    // then refuses what it has just done.
    if (!(await hasHappened().catch(() => false))) throw failure;
  }
}
