/*
 * Tests taking card payments back with request mocked and timers faked, so that the cases can step
 * across the one-second ticks and the 12-second limit of delayedCancel. Some assertions read the
 * ids sent for cancellation, others the intents kept in the offline slice. Both rely on wait,
 * which runs the timers that are due and lets promise handlers finish, so even wait(0) brings a
 * rejection through.
 */
import { request } from "@/backoffice/request";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateCheckoutOffline, updateCheckoutStep, updateCheckoutStripePaymentIntent } from "@/store/slices/checkout";
import { updateOfflinePaymentIntents } from "@/store/slices/offline";
import { cancelCardPayment, cancelOfflinePaymentIntents, delayedCancel } from "./cancelCard";

jest.mock("@/backoffice/request");
const asked = jest.mocked(request);
const cancelled = () => asked.mock.calls.map(([, , body]) => (body as { INTENT?: string }).INTENT);

let store: ReturnType<typeof setupStore>;
beforeEach(() => {
  setRunning({ store: null });
  store = setupStore();
  // The default answer has to be a promise, since cancelIntent calls catch on what request
  // returns.
  asked.mockReset().mockResolvedValue(undefined);
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test("a card payment that was given up is taken back when it turns up within 12 seconds", async () => {
  store.dispatch(updateCheckoutStep("CARD"));
  store.dispatch(delayedCancel());
  store.dispatch(updateCheckoutStep("PAYMENT"));
  // The watch ticks at 1000, 2000 and 3000 ms. The payment arrives at 2400, is still untouched at
  // 2900, and is taken back at 3000.
  await wait(2400);
  store.dispatch(updateCheckoutStripePaymentIntent({ id: "pi_late" }));
  await wait(500);
  expect(cancelled()).toEqual([]);
  await wait(100);
  expect(cancelled()).toEqual(["pi_late"]);
  expect(store.getState().checkout.stripePaymentIntent).toBeNull();

  store.dispatch(delayedCancel());
  await wait(12_500);
  store.dispatch(updateCheckoutStripePaymentIntent({ id: "pi_next" }));
  await wait(5000);
  expect(cancelled()).toEqual(["pi_late"]);
});

test.each(["CARD", "MANUAL_CARD", "TIP"] as const)("the next payment, begun on %s, is left alone", async (step) => {
  store.dispatch(updateCheckoutStep("CARD"));
  store.dispatch(delayedCancel());
  // The CARD row needs this step in between: the watch stops only when the step changes to one
  // that takes a card.
  store.dispatch(updateCheckoutStep("PAYMENT"));
  await wait(300);
  store.dispatch(updateCheckoutStep(step));
  store.dispatch(updateCheckoutStripePaymentIntent({ id: "pi_wanted" }));
  await wait(12_000);
  expect(cancelled()).toEqual([]);
});

test("what can't be taken back without a connection is kept, once, and tried again", async () => {
  const kept = () => store.getState().offline.paymentIntents.map(({ id }) => id);
  asked.mockRejectedValue(new Error("Network request failed"));
  store.dispatch(cancelCardPayment({ id: "pi_online" }));
  await wait(0);
  expect(kept()).toEqual([]);
  store.dispatch(updateCheckoutOffline(true));
  for (const id of ["pi_1", "pi_2", "pi_1"]) store.dispatch(cancelCardPayment({ id }));
  await wait(0);
  expect(kept()).toEqual(["pi_1", "pi_2"]);

  // The one success goes to pi_1, the first in the list. The list is emptied before an answer
  // comes, and the rejection then puts pi_2 back because the checkout is offline.
  asked.mockResolvedValueOnce(undefined);
  store.dispatch(cancelOfflinePaymentIntents());
  expect(kept()).toEqual([]);
  await wait(0);
  expect(kept()).toEqual(["pi_2"]);
  store.dispatch(updateOfflinePaymentIntents([]));
});
