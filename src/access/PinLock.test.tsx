/*
 * Checks when the lock signs the cashier out, against a real store and a faked clock. Each test
 * signs the manager in, lets time pass and reads who is left in the store.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { exampleEmployees } from "@/records/examples";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateCheckoutStep } from "@/store/slices/checkout";
import { updateEmployee } from "@/store/slices/shop";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { TaveText } from "@/ui/text/TaveText";
import { PinLock } from "./PinLock";
import { TouchArea } from "./TouchArea";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const { manager } = exampleEmployees;

function open() {
  // Comes before the render, so that the timers set on mounting are fake ones too.
  jest.useFakeTimers();
  const store = setupStore({
    hardware: { connected: true },
    management: { employees: [manager] },
    shop: { deviceSettings: { PIN_PROTECT_POS: "1", PIN_PROTECT_DURATION: "300" } },
  });
  setRunning({ store });
  render(
    <Provider store={store}>
      <TouchArea>
        <SheetLayer>
          <PinLock />
          <TaveText>Cart</TaveText>
        </SheetLayer>
      </TouchArea>
    </Provider>,
  );
  // Mounting the lock signs everybody out, so the manager can only sign in afterwards.
  act(() => void store.dispatch(updateEmployee(manager)));
  return store;
}

test.each([
  ["after a night asleep", 9 * 3_600_000, null],
  ["but not after a short look away", 60_000, manager],
])("the first touch finds the register locked %s, in which no timer ran", (_when, asleep, employee) => {
  const store = open();
  // Moves the clock without running a timer, as in a tablet asleep; only the touch that follows
  // can notice the lost time.
  jest.setSystemTime(Date.now() + asleep);
  act(() => void fireEvent(screen.getByText("Cart"), "startShouldSetResponderCapture"));
  expect(store.getState().shop.employee).toBe(employee);
});

// A payment step holds the lock off for ten minutes at most: 6 minutes fall within that, 12 don't.
test.each([
  ["stays open while a guest chooses the tip", "TIP", 6, manager],
  ["locks once they must have left", "TIP", 12, null],
  ["locks when they have paid", "RECEIPT", 6, null],
] as const)("without a touch it %s", async (_, step, minutes, employee) => {
  const store = open();
  act(() => void store.dispatch(updateCheckoutStep(step)));
  await act(() => jest.advanceTimersByTimeAsync(minutes * 60_000));
  expect(store.getState().shop.employee).toBe(employee);
});
