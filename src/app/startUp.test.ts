/*
 * Runs `startUp` on a store from `setupStore`, with a fake clock and a fake `fetch` in place of
 * the back office. A test sets the answers by path, starts a tablet with some sign-in, moves the
 * clock on, and then looks at the screens shown, the paths asked and the store. Those records are
 * shared by the tests and emptied before each one.
 */
import { systemAlert } from "@/platform/alert";
import { setupFFDListeners } from "@/realtime/setupFFDListeners";
import { setupListeners } from "@/realtime/setupListeners";
import { MINUTE } from "@/records/common";
import { exampleEmployees } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { setRunning } from "@/running";
import { fetchQueuedSale } from "@/store/actions/checkout/finish/processOffline";
import { HOLDS_MS } from "@/store/actions/session/readLocation";
import { setPinProtect } from "@/store/pinProtect";
import { type SavedState, setupStore } from "@/store/setupStore";
import { startUp } from "./startUp";

// Jest lifts these mocks above the imports, so `startUp` gets them too. They open no connection
// and let the tests count the calls.
jest.mock("@/realtime/setupListeners", () => ({ setupListeners: jest.fn(async () => {}), closeListeners: () => {} }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/realtime/setupFFDListeners", () => ({ setupFFDListeners: jest.fn(async () => {}) }));

const registered = { token: "user", device: "tablet", location: 1 };
/**
 * It never settles, so a request that awaits it hangs like one nobody answers.
 */
const silence = new Promise<never>(() => {});
/** By path, what the back office does: a text is why it refuses, a record what it sends. All else it grants. */
let answers: Record<string, unknown>;
let asked: string[];
let shown: string[];
const askToLogOut = jest.fn();

function start(auth: object, offline?: SavedState["offline"]) {
  // The store of an earlier start goes first, so a second call within a test stands for a restart
  // of the app.
  setRunning({ store: null });
  const store = setupStore({ auth, offline });
  // Not awaited: it can wait for timers, which move only when the test moves the clock.
  startUp(askToLogOut);
  return store;
}
/**
 * The async form also lets promises settle between the timers, which the chains of requests need.
 */
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const checks = () => asked.filter((path) => path === "partner/valid/v2").length;

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, "log").mockImplementation(() => {});
  jest.clearAllMocks();
  answers = {};
  asked = [];
  shown = [];
  // Notes the nested screen if the route names one, otherwise the route itself: "Landing", but
  // also "Main".
  const reset = ({ routes }: { routes: { name: string; params?: { screen: string } }[] }) =>
    shown.push(routes[0]!.params?.screen ?? routes[0]!.name);
  setRunning({ contentContainer: { reset } as never });
  jest.spyOn(globalThis, "fetch").mockImplementation(async (address) => {
    // The key keeps its query, so an answer for a path with parameters must be set with them.
    const path = String(address).split("/api/")[1]!;
    asked.push(path);
    // The entry is looked up at the time of the request, so changing it affects only later ones.
    // It may be a promise, which delays the reply.
    const answer = await answers[path];
    if (answer === "no connection") throw new TypeError("fetch failed");
    const reply =
      typeof answer === "string" ? { success: false, error: answer } : { success: true, data: answer ?? [] };
    return new Response(JSON.stringify(reply));
  });
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test("a registered tablet shows its register without waiting for the back office", async () => {
  answers["partner/valid/v2"] = silence;
  start(registered);
  // Even an opening without delay goes through a timer, so the clock has to move a little.
  await wait(1);
  expect(shown).toEqual(["Main"]);
});

test("its cashier reads at once that a sale is paid over which the app was closed, though nobody answers", async () => {
  answers["partner/valid/v2"] = silence;
  // A store of its own makes the paid sale, which the tablet then finds in its journal as if left
  // from the last run.
  const paid = setupStore().dispatch(fetchQueuedSale());
  const store = start(registered, { journal: [{ uniqueID: paid.UNIQUE_ID, paid }] });
  await wait(1);
  expect(store.getState().offline.tickets).toMatchObject([{ UNIQUE_ID: paid.UNIQUE_ID }]);
  expect(jest.mocked(systemAlert).mock.calls.map(([title]) => title)).toEqual(["Order Is Paid"]);
});

// The opening timer and the successful check both ask for the register; whichever is second must
// not reset the screens again.
test.each([0, 3000])("it opens its register once, with an answer after %i ms", async (delay) => {
  answers["partner/valid/v2"] = new Promise((resolve) => setTimeout(resolve, delay));
  start(registered);
  await wait(10_000);
  expect(setupListeners).toHaveBeenCalledTimes(1);
  expect(shown).toEqual(["Main"]);
});

test("the lock is asked for once the employees are known, also while the socket doesn't connect", async () => {
  const showLock = jest.fn();
  const stop = setPinProtect(showLock);
  start(registered);
  await wait(1000);
  // Before the check, so that a failing test leaves no handler behind for the next.
  stop();
  expect(showLock).toHaveBeenCalled();
});

test("a refused one never shows it, and forgets its sign-in", async () => {
  answers["partner/valid/v2"] = "SESSION_EXPIRED";
  const store = start(registered);
  await wait(1000);
  // The refusal has to arrive before the opening timer fires, which `startUp` then clears.
  expect(shown).toEqual(["Landing"]);
  expect(store.getState().auth.device).toBeNull();
});

test.each(["DEVICE_INVALID", "no connection", silence])(
  "a signed-out one lands on the landing page: %s",
  async (answer) => {
    answers["partner/valid/v2"] = answer;
    start({});
    // As long as the patience in `startSignedOut`, so that even the silent case gets to the
    // landing page.
    await wait(10_000);
    expect(shown).toEqual(["Landing"]);
  },
);

test("the check's late answer doesn't wipe a sign-in under way", async () => {
  let refuse = (_error: string) => {};
  answers["partner/valid/v2"] = new Promise<string>((resolve) => {
    refuse = resolve;
  });
  const store = start({});
  // The wait for the check has run out by now, so the refusal below comes too late to count.
  await wait(10_000);
  store.dispatch({ type: "UPDATE_AUTH", payload: { token: "new" } });
  refuse("DEVICE_INVALID");
  await wait(1000);
  expect(store.getState().auth.token).toBe("new");
});

test("a sale under way is never closed, neither by a late connection nor by an ended sign-in", async () => {
  for (const answer of [undefined, "SESSION_EXPIRED"]) {
    // The answer comes after 3 seconds and the cart is filled after 1, so the sale is under way
    // when it arrives. Only the second round, the expired one, asks to log out.
    answers["partner/valid/v2"] = new Promise((resolve) => setTimeout(resolve, 3000, answer));
    const store = start(registered);
    await wait(1000);
    store.dispatch({ type: "UPDATE_CART", payload: [{}] });
    await wait(5000);
    expect(store.getState().cart.items).toHaveLength(1);
  }
  expect(shown).toEqual(["Main", "Main"]);
  expect(askToLogOut).toHaveBeenCalledTimes(1);
});

test("a tablet that was up before its router keeps trying, and asks before it takes a sign-in away", async () => {
  answers["partner/valid/v2"] = "no connection";
  start(registered);
  await wait(65_000);
  // The first check is at the start, which makes seven. The pauses double from 1 second up to 30,
  // so the next one falls at 91 seconds.
  expect(checks()).toBe(7); // after 1, 3, 7, 15, 31 and 61 seconds
  expect(setupListeners).not.toHaveBeenCalled();

  answers["partner/valid/v2"] = undefined;
  await wait(100_000);
  // Only the check at 91 seconds is added: its success ends the trying.
  expect(checks()).toBe(8);
  expect(setupListeners).toHaveBeenCalledTimes(1);
  expect(shown).toEqual(["Main"]);

  answers["partner/valid/v2"] = "no connection";
  start(registered);
  await wait(1000);
  answers["partner/valid/v2"] = "SESSION_EXPIRED";
  await wait(100_000);
  expect(askToLogOut).toHaveBeenCalledTimes(1);
  expect(shown).toEqual(["Main", "Main"]);
});

test("one lost reply keeps a register offline for a second, not longer", async () => {
  // The sign-in check passes here, but one failing step makes the whole connection count as failed
  // and be tried again.
  answers.tickets = "no connection";
  start(registered);
  await wait(500);
  answers.tickets = undefined;
  await wait(1000);
  expect(setupListeners).toHaveBeenCalledTimes(1);
});

const cache = "partner/cache?FORCE_FULL=true";

test("the location is loaded again until that succeeds: its printers are among it", async () => {
  answers[cache] = "SERVER_ERROR";
  start(registered);
  await wait(2000);
  answers[cache] = undefined;
  await wait(100_000);
  // The long wait matters: if success didn't end the asking, the count would go on growing.
  expect(asked.filter((path) => path === cache)).toHaveLength(3);
});

test("a self-order stand never becomes a register, whatever the back office says of it", async () => {
  answers["partner/valid/v2"] = "SESSION_EXPIRED";
  start({ ...registered, kiosk: true });
  await wait(60_000);
  expect(shown).toEqual(["Kiosk"]);
});

test("a customer display is one without a connection, too, and follows its register as soon as it has one", async () => {
  // Both `secret` and `display` are needed to start as a display; the device alone would make it a
  // register.
  const paired = { ...registered, secret: "secret", display: "display" };
  answers["displays/validate"] = "no connection";
  start(paired);
  await wait(30_000);
  expect([shown, checks()]).toEqual([["Display"], 0]);
  expect(setupFFDListeners).not.toHaveBeenCalled();
  answers["displays/validate"] = undefined;
  // The pauses double from 2 seconds, so tries fall at about 0, 2, 6, 14 and 30 seconds, and then
  // at 60, which this wait reaches.
  await wait(30_000);
  expect(setupFFDListeners).toHaveBeenCalledTimes(1);
  expect([shown, checks()]).toEqual([["Display"], 0]);

  answers["displays/validate"] = "DISPLAY_DISABLED";
  // A display that is switched off goes on as a signed-out device, and only then is this path
  // asked.
  answers["partner/valid/v2"] = "DEVICE_INVALID";
  start(paired);
  await wait(1000);
  expect(shown.at(-1)).toBe("Landing");
});

test.each([
  ["kiosk", { kiosk: true }],
  ["display", { secret: "secret", display: "display" }],
])("a %s, which no event reaches, keeps up with who works there and what is taxed", async (_, mode) => {
  const { manager, cook } = exampleEmployees;
  const [type] = exampleMenu.orderTypes;
  answers[cache] = { employees: [manager], orderTypes: [type] };
  const { getState } = start({ ...registered, ...mode });
  // A function, as the state has to be read afresh after each wait.
  const known = () => ({ employees: getState().management.employees, orderTypes: getState().menu.orderTypes });
  await wait(1000);
  expect(known()).toMatchObject(answers[cache] as object);
  // The cook replaces the manager: a list matches only at equal length, so somebody who has left
  // must be gone, too.
  answers[cache] = { employees: [cook], orderTypes: [{ ...type, TAX_DISABLED: 1 }] };
  // Whether the data is outdated is looked at once a minute, so the new reading can start up to a
  // minute after `HOLDS_MS`; the second minute leaves it time.
  await wait(HOLDS_MS + 2 * MINUTE);
  expect(known()).toMatchObject(answers[cache] as object);
});
