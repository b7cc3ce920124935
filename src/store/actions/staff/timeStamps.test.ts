/*
 * Plays queues of offline punches against a demo back office, where faults lose, garble, hold or
 * block chosen requests. A test seeds a register's queue, runs it once or more, and compares both
 * ends: the time cards that the office holds and the stamps that still wait. A run that ends early
 * resolves with `stop` instead of rejecting, so failures are read from its outcome.
 */
import { HOUR } from "@/records/common";
import { exampleEmployees } from "@/records/examples";
import type { OfflineTimeStamp } from "@/records/staff";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { catchUp } from "../session/catchUp";

const { manager, barista, cook } = exampleEmployees;
/**
 * Taken once, so that a stamp and the card expected from it share the exact millisecond; the
 * comparisons allow no drift.
 */
const NOW = Date.now();
const ago = (hours: number) => NOW - hours * HOUR;
const stamp = (hours: number, more: Partial<OfflineTimeStamp> = {}): OfflineTimeStamp => ({
  PIN: cook.PIN,
  EMPLOYEE_ROLE_ID: 4,
  TIMESTAMP: ago(hours),
  ...more,
});

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

/** A register that starts with these stamps, and knows the cards as they are now. */
async function startWith(stamps: OfflineTimeStamp[]) {
  const { actions, dispatch, getState } = openRegister(demo);
  await dispatch(catchUp());
  // Seeded directly, since `recordTimeStamp` would give each punch the present time and these must
  // lie hours back.
  actions.updateOfflineTimeCards(stamps);
  return {
    actions,
    waiting: () => getState().offline.timecards,
    // Unless a test says otherwise nobody picks a role, which ends a run at the first stamp that
    // needs the choice.
    run: (more: Partial<Parameters<typeof actions.processTimeStamps>[0]> = {}) =>
      actions.processTimeStamps({ askRole: async () => null, onStep: () => {}, ...more }),
  };
}

/**
 * Read from the office, not the register: a stamp that counted twice would show here as a wrongly
 * opened or closed card.
 */
const cooksCards = () =>
  demo.office.timesheets
    .filter(({ EMPLOYEE_ID }) => EMPLOYEE_ID === cook.ID)
    .map((card) => [card.DATE_START, card.DATE_END]);

// The numbers are hours ago: when the card starts and when it ends. In the last row the second
// punch is 29 hours after the first, so the card ends at 30 - 24 = 6 hours ago and not at the
// punch.
test.each([
  ["its reply is lost", "lose", 8, 1],
  ["it never arrives", "unreachable", 8, 1],
  ["its reply is lost, and the card is cut at 24 hours", "lose", 30, 6],
] as const)("each stamp counts once when %s", async (_, kind, from, until) => {
  const { run, waiting } = await startWith([stamp(from), stamp(1)]);
  const fail = () => demo.faults.add({ kind, path: "team/clock/offline", count: 1 });
  fail();
  expect((await run()).stop).toBeDefined();
  // Step 1 is announced just before the second stamp is handled, so the single fault hits that
  // one. Added earlier, it could be used up by the first stamp, which the "unreachable" case has
  // to send again.
  await run({ onStep: (step) => step === 1 && fail() });
  // The mark written before sending survives, because a lost connection is no refusal. The next
  // run needs its `CARD_ID` to recognise a cut card, whose end matches no stamp.
  expect(waiting()).toMatchObject([{ TIMESTAMP: ago(1), SENT: {} }]);
  expect((await run()).stop).toBeUndefined();
  expect([cooksCards(), waiting()]).toEqual([[[ago(from), ago(until)]], []]);
});

test("each stamp counts once when its reply is lost, and the back office keeps whole seconds", async () => {
  const second = Math.floor(ago(8) / 1000) * 1000;
  const { run, waiting } = await startWith([stamp(0, { TIMESTAMP: second + 700 })]);
  demo.faults.add({ kind: "lose", path: "team/clock/offline", count: 1 });
  expect((await run()).stop).toBeDefined();
  const card = demo.office.timesheets.find(({ EMPLOYEE_ID }) => EMPLOYEE_ID === cook.ID)!;
  // The card now starts 700 ms before its stamp, within the second that `hasCounted` allows. Taken
  // for a new punch, the stamp would close the card.
  demo.office.timesheets.put({ ...card, DATE_START: second });
  await run();
  expect([cooksCards(), waiting()]).toEqual([[[second, null]], []]);
});

test("a card that is cut at 24 hours is told", async () => {
  expect(await (await startWith([stamp(30), stamp(1)])).run()).toMatchObject({ isShortened: true });
  // The first run left the cook clocked out, so this lone stamp opens a new card and there is
  // nothing to cut.
  expect(await (await startWith([stamp(0.5)])).run()).toMatchObject({ isShortened: false });
});

test("stamps that an old copy of the queue brings back change nothing", async () => {
  const stamps = [stamp(8), stamp(3), stamp(1)]; // the last one's card is still open
  await (await startWith(stamps)).run();
  // These copies carry no `SENT` mark, so only the times can tell that they counted: 8 and 3 are
  // the ends of the closed card, 1 the start of the open one.
  const { run, waiting } = await startWith(stamps);
  expect((await run()).heldBack).toEqual([]);
  expect([cooksCards(), waiting()]).toEqual([
    [
      [ago(8), ago(3)],
      [ago(1), null],
    ],
    [],
  ]);
});

test("a stamp that may have counted isn't sent again while the cards can't be read", async () => {
  const { run, waiting } = await startWith([stamp(8, { SENT: { CARD_ID: null } })]);
  // Added after `startWith`, whose own catch-up needs a readable answer. The run then stops before
  // it looks at a stamp.
  demo.faults.add({ kind: "garble", path: "partner/cache" });
  expect((await run()).stop).toBeDefined();
  expect([cooksCards(), waiting().length]).toEqual([[], 1]);
});

test("a run ends when the line breaks, also where its request doesn't, and the next one goes on", async () => {
  const { run, waiting, actions } = await startWith([stamp(1)]);
  const release = demo.faults.add({ kind: "hold", path: "partner/cache" });
  // Deferred, because `onStep` is called before the run starts to watch the connection. Broken at
  // once, the line would be down before anyone follows it.
  const breakLine = () => setTimeout(actions.updateSocketConnected, 0, false);
  expect((await run({ onStep: breakLine })).stop).toBeDefined();
  release();
  actions.updateSocketConnected(true);
  await run();
  expect([cooksCards(), waiting()]).toEqual([[[ago(1), null]], []]);
});

test("a refused stamp is marked and stops the run; what is recorded or removed meanwhile stays so", async () => {
  const [first, removed, wrong, last] = [stamp(9), stamp(8), stamp(7, { PIN: "../x" }), stamp(6)];
  const { run, waiting, actions } = await startWith([first, removed, wrong, last]);
  const onStep = (step: number) => {
    // Step 1 belongs to `removed`: it disappears right before the run checks whether it is still
    // in the queue.
    if (step !== 1) return;
    actions.removeTimeStamp(removed);
    actions.recordTimeStamp(barista.PIN, 2);
  };
  expect((await run({ onStep })).stop?.failure).toMatchObject({ error: "EMPLOYEE_INVALID" });
  // The run sorted the queue newest first, so 6 hours comes before 7, and the punch made meanwhile
  // follows them. `toEqual` passes over undefined keys, such as a cleared `SENT`.
  expect(waiting()).toEqual([last, { ...wrong, REFUSED: true }, expect.objectContaining({ PIN: barista.PIN })]);
  expect(cooksCards()).toEqual([[ago(9), null]]);
});

test("behind an overlapping stamp the employee's later ones wait, and nobody else's", async () => {
  const theirs = { PIN: barista.PIN, EMPLOYEE_ROLE_ID: 2 }; // on shift for two hours
  const [early, late] = [stamp(3, theirs), stamp(1, theirs)];
  const { run, waiting } = await startWith([early, stamp(2), late]);
  // Only the overlapping stamp is reported and marked. The later one is skipped silently, while
  // the cook's, which lies between the two, is sent.
  expect((await run()).heldBack).toEqual([early]);
  expect(waiting()).toEqual([late, { ...early, DUPLICATE_WARNING: true }]);
  expect(cooksCards()).toEqual([[ago(2), null]]);
});

test("an only role is taken, several are asked about, and without a choice the stamp stays", async () => {
  const roleless = stamp(1, { PIN: barista.PIN, EMPLOYEE_ROLE_ID: null });
  const { run, waiting } = await startWith([stamp(1.5, { PIN: manager.PIN, EMPLOYEE_ROLE_ID: null }), roleless]);
  // A `stop` without a failure means that no role was chosen. The manager's older stamp went
  // through before it, without a question.
  expect((await run()).stop).toEqual({});
  expect(waiting()).toEqual([roleless]);
  await run({ askRole: async ({ roles }) => roles[0]!.Employee_Roles.ID });
  expect(waiting()).toEqual([]);
});

test("a stamp in a role that its employee has lost gets another in the next run", async () => {
  const { run, waiting } = await startWith([stamp(1.5, { PIN: manager.PIN, EMPLOYEE_ROLE_ID: 4 })]);
  // The refusal also sets the stamp's role to null, so the next run looks the employee up and
  // takes the only role found.
  expect((await run()).stop?.failure).toMatchObject({ error: "RECORD_NOT_FOUND" });
  await run();
  expect(waiting()).toEqual([]);
});

test("a punch's run for one PIN and the button's run, begun at once, send nothing twice", async () => {
  const { run } = await startWith([stamp(8), stamp(1)]);
  // The second run waits its turn and finds the queue empty. Side by side, both could send the
  // same two stamps.
  await Promise.all([run({ pin: cook.PIN }), run()]);
  expect(cooksCards()).toEqual([[ago(8), ago(1)]]);
});
