import { updates } from "@/platform/updates";
import { setupStore } from "@/store/setupStore";
import { updateCartData } from "@/store/slices/cart";
import { resetTicket, updateTicket } from "@/store/slices/ticket";
import { installUpdate } from "./updates";

jest.mock("@/platform/updates", () => ({ updates: { download: jest.fn(async () => {}), restart: jest.fn() } }));

test("an update restarts the app once the cart is empty and the sale in checkout is over", async () => {
  const { dispatch } = setupStore({ cart: { items: [{}] } } as never);
  const installed = installUpdate();
  await new Promise(setImmediate);
  dispatch(updateTicket({ uniqueID: "tick_1" }));
  dispatch(updateCartData({ items: [] })); // paid: its receipt shows
  await new Promise(setImmediate);
  expect(updates.restart).not.toHaveBeenCalled();
  dispatch(resetTicket());
  await installed;
  expect(updates.restart).toHaveBeenCalledTimes(1);
});
