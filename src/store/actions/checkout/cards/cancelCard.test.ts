/*
 * Tests how long a cancellation stays in the offline list and how often it is sent, with request
 * mocked and timers faked. Without an answer the intent stays listed for another try. After a
 * refusal the payment's status is read, and that decides between letting it go and trying again.
 */
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { cancelCardPayment, cancelOfflinePaymentIntents } from "./cancelCard";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
const asked = jest.mocked(request);

let store: ReturnType<typeof setupStore>;
beforeEach(() => {
  setRunning({ store: null });
  store = setupStore();
  asked.mockReset().mockResolvedValue(undefined);
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);

const kept = () => store.getState().offline.paymentIntents.map(({ id }) => id);

test("a cancellation is on the device, once, from before it is sent until it is answered", async () => {
  asked.mockReturnValueOnce(new Promise(() => {})).mockRejectedValue(new Error("Network request failed"));
  for (const id of ["pi_hanging", "pi_1", "pi_2", "pi_1"]) store.dispatch(cancelCardPayment({ id }));
  await wait(0);
  expect(kept()).toEqual(["pi_hanging", "pi_1", "pi_2"]);

  // pi_hanging still has its first request under way and sends no new one, so this answer goes to
  // pi_1.
  asked.mockResolvedValueOnce(undefined);
  store.dispatch(cancelOfflinePaymentIntents());
  expect(kept()).toHaveLength(3);
  await wait(0);
  expect(kept()).toEqual(["pi_hanging", "pi_2"]);
});

// Four tries are the first one and those after pauses of 2500, 10,000 and 30,000 ms; then the
// payment is let go and the cashier told. A status of canceled or succeeded settles it after a
// single refusal.
test.each([
  { refusals: 1, status: "requires_capture", tries: 2, told: [] },
  { refusals: 9, status: "canceled", tries: 1, told: [] },
  { refusals: 9, status: "succeeded", tries: 1, told: [] },
  { refusals: 9, status: "requires_capture", tries: 4, told: ["Card Payment Not Cancelled"] },
])("a cancellation refused $refusals times of a payment that is $status is sent $tries times", async (story) => {
  let tries = 0;
  jest.mocked(systemAlert).mockClear();
  asked.mockImplementation(async (path) => {
    if (path !== "terminal/cancel") return { status: story.status };
    if (tries++ < story.refusals) throw { error: "SERVER_ERROR" };
  });
  store.dispatch(cancelCardPayment({ id: "pi_1" }));
  // The fourth try comes at 42,500 ms, so the time left over would show a fifth.
  await wait(600_000);
  const told = jest.mocked(systemAlert).mock.calls.map(([title]) => title);
  expect({ ...story, tries, told, kept: kept() }).toEqual({ ...story, kept: [] });
});
