/** The shortest time a spinner shows, so that it never flashes. */
const MIN_WAIT = 250;

export const asyncTimeout = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Await it after work that began at `start`: together they last 250 ms or more. */
export const asyncDelay = (start: number): Promise<void> =>
  asyncTimeout(Math.max(0, Math.min(MIN_WAIT - (Date.now() - start), MIN_WAIT)));
