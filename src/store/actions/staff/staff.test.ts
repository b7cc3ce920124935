/*
 * Fills a store with just the slices that a case needs, dispatches to it, and reads the outcome
 * from the state or from the returned promise. Only the drawer test gives the mocked `request` its
 * answers.
 */
import { request } from "@/backoffice/request";
import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { expireProduct } from "../stock/stock";
import { getCurrentCashDrawer } from "./cash";
import { addActiveDriver } from "./staff";

jest.mock("@/backoffice/request");

function setup(saved: object) {
  setRunning({ store: null });
  return setupStore(saved as SavedState);
}

// Ids of cards and of employees overlap.
test.each([
  ["their card", { ID: 1, EMPLOYEE_ID: 2 }, 1],
  ["their open card, when it names another's", { ID: 2, EMPLOYEE_ID: 1 }, 4],
  ["the open card of the employee it names", { ID: 1 }, 4],
  ["no card of somebody who is off", { ID: 3 }, undefined],
])("a driver's clock-in marks %s", (_case, card, marked) => {
  // Card 2 belongs to employee 3, so a clock-in with `ID` 2 for employee 1 passes it by, skips the
  // ended card 3 and marks card 4, where a missing `DATE_END` counts as open. Without an
  // `EMPLOYEE_ID`, the `ID` is the employee's: 1 marks card 4, not card 1.
  const timesheets = [
    { ID: 1, EMPLOYEE_ID: 2, DATE_END: null },
    { ID: 2, EMPLOYEE_ID: 3, DATE_END: 5 },
    { ID: 3, EMPLOYEE_ID: 1, DATE_END: 5 },
    { ID: 4, EMPLOYEE_ID: 1 },
  ];
  const { dispatch, getState } = setup({ management: { timesheets } });
  dispatch(addActiveDriver(card as never));
  dispatch(addActiveDriver(card as never)); // told twice
  expect(getState().management.timesheets.find(({ DELIVERY }) => DELIVERY)?.ID).toBe(marked);
  expect(getState().delivery.activeDrivers).toEqual([card]);
});

test("cash goes into an open drawer of this device or the location, never into a driver's bank", async () => {
  const open = { DEVICE_ID: null, EMPLOYEE_ID: null, DATE_OPEN: 5, DATE_CLOSE: null };
  // Each of these fails on one point: a driver's bank, never opened, another device's, already
  // closed.
  const drawers = [
    { ...open, ID: 1, EMPLOYEE_ID: 8 },
    { ...open, ID: 2, DATE_OPEN: null },
    { ...open, ID: 3, DEVICE_ID: 20 },
    { ...open, ID: 4, DATE_CLOSE: 9 },
  ];
  const shop = { device: { ID: 10 } };
  const find = (data: object[]) => setup({ shop, cash: { data } }).dispatch(getCurrentCashDrawer());
  const own = { ...open, ID: 5, DEVICE_ID: 10 };
  jest.mocked(request).mockResolvedValueOnce(null); // another register has closed it
  expect(await find([own])).toBeNull();
  // A failure that is no refusal lets the store's list decide. `own` comes last, so the search has
  // to reject the other four first.
  jest.mocked(request).mockRejectedValueOnce(new TypeError("Network request failed"));
  expect(await find([...drawers, own])).toMatchObject({ ID: 5 });
});

test("expired stock lowers a counted product to zero at most, and leaves others uncounted", () => {
  const products = [
    { ID: 1, INVENTORY: 3 },
    { ID: 2, INVENTORY: null },
  ];
  const expires = [{ ID: 11 }, { ID: 12 }, { ID: 13 }];
  const { dispatch, getState } = setup({ menu: { products }, inventory: { expires } });
  // The ids come as text here and as numbers below, and both must match. 3 less 5 stops at 0,
  // while a null count stays null.
  dispatch(expireProduct({ ID: "11", QUANTITY: 5, PRODUCT: "1" }));
  dispatch(expireProduct({ ID: 12, QUANTITY: 5, PRODUCT: 2 }));
  expect(getState().menu.products.map(({ INVENTORY }) => INVENTORY)).toEqual([0, null]);
  expect(getState().inventory.expires).toEqual([{ ID: 13 }]);
});
