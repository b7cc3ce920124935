/*
 * Checks that after a removal the register shows a tip bucket exactly when the back office still
 * has it, whatever became of the request. The cases share one demo, so faults are cleared after
 * each.
 */
import { exampleEmployees } from "@/records/examples";
import type { Fault } from "../../../../demo/faults";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

test.each<[string, Fault["kind"] | null, boolean]>([
  ["another device has deleted", null, true],
  ["is deleted, though no answer says so,", "lose", true],
  ["may not be deleted", "refuse", false],
])("a tip bucket that %s is gone or stays, as the back office has it", async (_, kind, isGone) => {
  const { actions, getState } = openRegister(demo);
  await demo.ask("POST", "operations/buckets", { AMOUNT: 500, EMPLOYEE_PIN: exampleEmployees.manager.PIN });
  await actions.catchUp();
  const bucket = getState().management.tipBuckets.at(-1)!;
  // Without a fault the bucket is deleted behind the register's back, so it asks to delete one
  // that it still shows but the office no longer has.
  if (kind) demo.faults.add({ kind, path: "operations/bucket/*" });
  else demo.office.tipBuckets.remove(bucket.ID);
  const removing = actions.removeTipBucket(bucket);
  await (isGone ? removing : expect(removing).rejects.toBeDefined());
  expect(getState().management.tipBuckets.some(({ ID }) => ID === bucket.ID)).toBe(!isGone);
});
