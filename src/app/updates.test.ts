/*
 * Checks how an arrived update is announced in the store and when it restarts the app, with the
 * platform's updater replaced by a mock whose update is always mandatory. Each test builds a
 * store, and the code under test finds it through the running state, which is cleared before each
 * test.
 */
import { updates } from "@/platform/updates";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateCartData } from "@/store/slices/cart";
import { resetTicket, updateTicket } from "@/store/slices/ticket";
import { handleCheckForCodepushUpdate, installUpdate } from "./updates";

jest.mock("@/platform/updates", () => ({
  updates: { check: async () => ({ isMandatory: true }), download: jest.fn(async () => {}), restart: jest.fn() },
}));

beforeEach(() => setRunning({ store: null }));

test("a required update that can't be downloaded leaves the register open until a later check", async () => {
  // Without a device token the check would ask by an alert and leave the entry slice alone.
  const { getState } = setupStore({ auth: { device: "device-token" } } as never);
  jest.mocked(updates.download).mockRejectedValueOnce(new Error("Failed to download remote update"));
  await handleCheckForCodepushUpdate().catch(() => {});
  expect(getState().entry).toMatchObject({ hasCodepushUpdate: false, isMandatoryUpdate: false });
  await handleCheckForCodepushUpdate();
  expect(getState().entry).toMatchObject({ hasCodepushUpdate: true, isMandatoryUpdate: true });
});

test("an update restarts the app once the cart is empty and the sale in checkout is over, unless it was dismissed", async () => {
  const { dispatch } = setupStore({ cart: { items: [{}] } } as never);
  const installed = installUpdate();
  // Lets the pending promises run, so that the install is past its download and watching the
  // store.
  await new Promise(setImmediate);
  dispatch(updateTicket({ uniqueID: "tick_1" }));
  dispatch(updateCartData({ items: [] })); // paid: its receipt shows
  await new Promise(setImmediate);
  // The cart is empty by now, but the open ticket still counts as selling.
  expect(updates.restart).not.toHaveBeenCalled();
  // The wish is asked about only after the wait, so this install ends without a restart.
  const dismissed = installUpdate(() => false);
  dispatch(resetTicket());
  await Promise.all([installed, dismissed]);
  expect(updates.restart).toHaveBeenCalledTimes(1);
});
