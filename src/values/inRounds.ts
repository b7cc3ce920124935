/**
 * Gives a function that has the work done, never twice at once. What is new while it runs may have come too late for it:
 * all who ask meanwhile get one further round.
 */
export function inRounds<Result>(work: () => Promise<Result>): () => Promise<Result> {
  let running: Promise<Result> | undefined;
  let next: Promise<Result> | undefined;
  const begin = () => {
    next = undefined;
    return run();
  };
  const run = (): Promise<Result> => {
    if (running) {
      next ??= running.then(begin, begin);
      return next;
    }
    running = work().finally(() => {
      running = undefined;
    });
    return running;
  };
  return run;
}
