import { examplePatrons } from "@/records/examples/customers";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateCartData } from "@/store/slices/cart";
import { updateDeviceSettings } from "@/store/slices/shop";
import { updateTicket } from "@/store/slices/ticket";
import { updateCheckoutPatron } from "../checkout";
import { leaveCheckout } from "./leaveCheckout";

const went: string[] = [];
const contentContainer = { goBack: () => went.push("back"), navigate: (route: string) => went.push(route) };

function openCheckout() {
  went.length = 0;
  setRunning({ store: null, contentContainer: contentContainer as never });
  const store = setupStore();
  store.dispatch(updateTicket({ id: 7, name: "Ada", phone: "15555550123", accountID: 3, type: 2 }));
  store.dispatch(updateCheckoutPatron(examplePatrons(1)[0]!));
  return store;
}
afterAll(() => setRunning({ contentContainer: null }));

test("the customer stays when the cashier goes back to the cart, and goes with the sale", () => {
  const { dispatch, getState } = openCheckout();
  dispatch(leaveCheckout(true));
  expect(getState()).toMatchObject({
    ticket: { id: null, type: null, name: "Ada", phone: "15555550123", accountID: 3 },
    checkout: { patron: examplePatrons(1)[0] },
  });
  dispatch(leaveCheckout());
  expect(getState()).toMatchObject({
    ticket: { name: null, phone: null, accountID: null },
    checkout: { patron: null },
  });
  expect(went).toEqual(["back", "back"]);
});

test.each([
  ["cat_12", 12],
  ["dash_3", -13],
  ["*", 5],
  [undefined, 5],
])("with DEFAULT_CATEGORY %s the register shows %d", (DEFAULT_CATEGORY, category) => {
  const { dispatch, getState } = openCheckout();
  dispatch({ type: "UPDATE_REGISTER_CATEGORY", payload: 5 });
  dispatch(updateDeviceSettings({ DEFAULT_CATEGORY }));
  dispatch(leaveCheckout());
  expect(getState().register.category).toBe(category);
});

test("a sale at a table ends at the tables, with an empty cart", () => {
  jest.useFakeTimers();
  const { dispatch, getState } = openCheckout();
  dispatch(updateCartData({ tableMode: true, ticket: "tick_1", items: [{ ID: 1 } as never] }));
  dispatch(leaveCheckout());
  jest.advanceTimersByTime(100);
  expect(went).toEqual(["back"]);
  expect(getState().cart).toMatchObject({ tableMode: false, ticket: null, items: [] });
  jest.useRealTimers();
});
