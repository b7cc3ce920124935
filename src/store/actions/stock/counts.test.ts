/*
 * Pins down which totals are sent and which stock the store shows when fast adds, saved counts and
 * stock events cross each other. Requests are mocked, events are dispatched by hand through
 * `hear`, and fake timers let minutes pass at once.
 */
import { request } from "@/backoffice/request";
import type { Product } from "@/records/menu";
import type { InventoryExpiry } from "@/records/stock";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateSocketConnected } from "@/store/slices/hardware";
import { addExpiry } from "@/store/slices/inventory";
import { updateProductStock, updateProducts } from "@/store/slices/menu";
import { fastAdd, saveCount, saveInventories } from "./counts";

jest.mock("@/backoffice/request");

let store: ReturnType<typeof setupStore>;
beforeEach(() => {
  jest.useFakeTimers();
  setRunning({ store: null });
  store = setupStore();
  store.dispatch(updateSocketConnected(true));
  // Each product starts at 7, the base of the totals below.
  store.dispatch(updateProducts([1, 2, 3].map((ID) => ({ ID, INVENTORY: 7 }) as Product)));
  jest.mocked(request).mockReset().mockResolvedValue(null);
});

const addFive = () => store.dispatch(fastAdd(1, { ID: 9, INVENTORY_ID: 1, TYPE: 1, QUANTITY: 5 }));
const hear = (count: number, id = 1) => store.dispatch(updateProductStock(id, count));
/**
 * The body holds the new total, not the amount added: 5 more on 7 is sent as 12.
 */
const totals = () => jest.mocked(request).mock.calls.map(([, , body]) => (body as { QUANTITY: number }).QUANTITY);

test("fast adds build on each other until a newer count arrives, and not on one that was refused", async () => {
  jest.mocked(request).mockResolvedValueOnce(null).mockRejectedValueOnce({ success: false });
  await Promise.allSettled([addFive(), addFive(), addFive()]);
  hear(12); // of the first, late
  await addFive();
  hear(20); // two were sold
  await addFive();
  // 7 + 5 = 12 is accepted and 17 refused, so the third add builds on 12 again. The late 12
  // doesn't undo that 17, which gives 22; the count of 20 is news, which gives 25.
  expect(totals()).toEqual([12, 17, 17, 22, 25]);
});

test("a count is there at once, also where it is saved after an outage, before events come again", async () => {
  store.dispatch(updateSocketConnected(false));
  const saved = { ID: 1, INVENTORY: 20, CUSTOMIZATIONS: [] };
  jest.mocked(request).mockImplementation(async (_path, method) => (method === "PATCH" ? null : saved) as never);
  await store.dispatch(saveCount(1, 20));
  expect(store.getState().menu.products[0]).toMatchObject(saved);
});

test("a total is built on while no count arrives, but not once sales have brought the old count back", async () => {
  await addFive();
  jest.advanceTimersByTime(60_000);
  await addFive();
  hear(17);
  jest.advanceTimersByTime(60_000);
  hear(7);
  await addFive();
  // After a silent minute the second add still builds on 12. Once 17 has been heard, a later 7 is
  // a real count, and 7 + 5 makes 12.
  expect(totals()).toEqual([12, 17, 12]);
});

test("a sale that takes back at once what was just added is no late echo", async () => {
  await addFive();
  hear(12);
  // The 12 has already confirmed the add, so this 7 is taken as new although it equals the
  // starting count.
  hear(7);
  await addFive();
  expect(totals()).toEqual([12, 12]);
});

// The sums are 2, -3 and -2; the negative ones are sent as 0.
test.each([
  [-3, 5, 2],
  [-8, 5, 0],
  [3, -5, 0],
])("on a count of %i a fast add of %i sends %i, never a total below 0", async (count, QUANTITY, total) => {
  hear(count);
  await store.dispatch(fastAdd(1, { ID: 9, INVENTORY_ID: 1, TYPE: 1, QUANTITY }));
  expect(totals()).toEqual([total]);
});

test("saving many counts undoes no sale that came in while the reply was on its way", async () => {
  // Both events arrive before the request resolves. Product 1 keeps its newer 29, product 2 takes
  // the saved 30, and product 3 wasn't part of the save.
  jest.mocked(request).mockImplementationOnce(async () => {
    hear(29, 1);
    hear(6, 3);
  });
  await store.dispatch(saveInventories(() => [1, 2].map((ID) => ({ ID, INVENTORY: 30 }))));
  expect(store.getState().menu.products.map(({ INVENTORY }) => INVENTORY)).toEqual([29, 30, 6]);
});

test("an expiry that a reload has brought already doesn't stand twice when its event comes", () => {
  // The second dispatch has the same ID and replaces the first, so the later quantity stands.
  for (const QUANTITY of [3, 2]) store.dispatch(addExpiry({ ID: 1, QUANTITY } as InventoryExpiry));
  expect(store.getState().inventory.expires).toEqual([{ ID: 1, QUANTITY: 2 }]);
});
