/*
 * Ends each piece of work by hand, to see which callers share a round.
 */
import { inRounds } from "./inRounds";

test("what is asked for while the work runs is done in one further round, also after a failure", async () => {
  const ends: (() => void)[] = [];
  // The length is read when the work ends, so the result tells how many ends exist by then.
  const work = jest.fn(() => new Promise<number>((resolve) => ends.push(() => resolve(ends.length))));
  const run = inRounds(work);
  const first = run();
  const others = [run(), run()];
  expect(work).toHaveBeenCalledTimes(1);
  ends[0]!();
  expect(await first).toBe(1);
  await Promise.resolve();
  ends[1]!();
  expect(await Promise.all(others)).toEqual([2, 2]);

  work.mockRejectedValueOnce(new Error("No room"));
  const failed = run();
  const next = run();
  await expect(failed).rejects.toThrow("No room");
  await Promise.resolve();
  // The rejected call added no end: index 2 is the fourth call's.
  ends[2]!();
  expect(await next).toBe(3);
  expect(work).toHaveBeenCalledTimes(4);
});
