import { ignore } from "./ignore";

/** Gives a place to queue up in: each piece of work there begins when the one before it has ended, well or not. */
export function takeTurns() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(work: () => Promise<Result>): Promise<Result> => {
    const done = last.then(work);
    last = done.catch(ignore);
    return done;
  };
}
