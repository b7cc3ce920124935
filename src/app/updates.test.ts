import { updates } from "@/platform/updates";
import { setRunning } from "@/running";
import { installUpdate } from "./updates";

jest.mock("@/platform/updates", () => ({ updates: { download: jest.fn(async () => {}), restart: jest.fn() } }));

test("an update that arrives while a customer pays restarts the app only afterwards", async () => {
  let name = "Checkout";
  let look = () => {};
  const contentContainer = {
    getCurrentRoute: () => ({ name }),
    addListener: (_: string, listener: () => void) => {
      look = listener;
      return () => {};
    },
  };
  setRunning({ contentContainer: contentContainer as never });
  const installed = installUpdate();
  await new Promise(setImmediate);
  look(); // from one step of it to the next
  await new Promise(setImmediate);
  expect(updates.restart).not.toHaveBeenCalled();
  name = "Cart";
  look();
  await installed;
  expect(updates.restart).toHaveBeenCalledTimes(1);
});
