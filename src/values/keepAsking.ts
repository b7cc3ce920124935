import { asyncTimeout } from "./wait";

/** The longest pause between two tries. */
const SLOWEST = 30_000;

/**
 * Asks until an answer comes, or nobody wants it any more: again after a second, then ever more slowly. One lost reply
 * says nothing about the line.
 */
export async function keepAsking<Answer>(
  ask: () => Promise<Answer>,
  isWanted: () => boolean,
): Promise<Answer | undefined> {
  for (let pause = 1000; isWanted(); pause = Math.min(pause * 2, SLOWEST)) {
    try {
      return await ask();
    } catch {
      await asyncTimeout(pause);
    }
  }
}
