/*
 * Checks that callers share a run and its failure, but that a failure isn't kept.
 */
import { once } from "./once";

test("all calls share one run, unless it has failed", async () => {
  const run = jest.fn(async () => "key").mockRejectedValueOnce("locked");
  const get = once(run);
  expect(await Promise.allSettled([get(), get()])).toEqual(Array(2).fill({ status: "rejected", reason: "locked" }));
  expect(await Promise.all([get(), get()])).toEqual(["key", "key"]);
  expect(await get()).toBe("key");
  // One run failed for two callers; the second served three.
  expect(run).toHaveBeenCalledTimes(2);
});
