/*
 * Checks which PINs open the dialog when the back office accepts, refuses, stays silent or can't
 * be reached. The request function is mocked, so each test decides what the back office says,
 * while the store and the dialog are real. A test types a PIN, lets the faked clock run and reads
 * the cashier from the store. The rule behind the cases is that a refusal counts, whereas a
 * missing answer falls back on the employees known to the device.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { exampleEmployees } from "@/records/examples";
import type { Employee } from "@/records/shop";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { updateSocketConnected } from "@/store/slices/hardware";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import PinProtectModal from "./PinProtectModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const { manager, barista } = exampleEmployees;
/**
 * Never settles, so only the dialog's own time limit can end the check.
 */
const noAnswer = new Promise<never>(() => {});

/**
 * The device knows just the manager at first; the barista's PIN means nothing to it until a new
 * list arrives.
 */
function open(employee: Employee | null = null) {
  jest.useFakeTimers();
  setRunning({ store: null });
  const store = setupStore({ hardware: { connected: true }, management: { employees: [manager] }, shop: { employee } });
  const lock = createRef<ComponentRef<typeof PinProtectModal>>();
  render(
    <Provider store={store}>
      <SheetLayer>
        <PinProtectModal ref={lock} />
      </SheetLayer>
    </Provider>,
  );
  act(() => void lock.current!.open());
  return { store, isOpen: () => lock.current!.isOpen() };
}

/**
 * The sheet is given the same label as the field inside it, so the last match is taken. The whole
 * PIN arrives in one change, and its fourth digit starts the check.
 */
const type = (pin: string) => fireEvent.changeText(screen.getAllByLabelText("Employee pin").at(-1)!, pin);

// The last two cases use a PIN that the device knows: a refusal, or an answer without an employee,
// must win over the local list.
test.each([
  ["opens for a known PIN when nobody answers", () => noAnswer, manager.PIN, true],
  ["opens for a known PIN when the line is cut", () => Promise.reject(new TypeError("No line")), manager.PIN, true],
  ["stays for an unknown one", () => Promise.reject(new TypeError("No line")), "0007", false],
  ["stays when the back office refuses the PIN", () => Promise.reject({ error: "PIN_INVALID" }), manager.PIN, false],
  ["stays when no employee comes back", () => Promise.resolve(null), manager.PIN, false],
])("an online register's lock %s", async (_what, answer, pin, opens) => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  jest.mocked(request).mockImplementation(answer);
  const { store, isOpen } = open();
  type(pin);
  // Outlasts the 10 seconds that the dialog waits, so that the silent case reaches its fallback.
  await act(() => jest.advanceTimersByTimeAsync(11_000));
  // Compares by content, because the dialog stores a copy of the employee.
  expect(store.getState().shop.employee).toEqual(opens ? manager : null);
  expect(isOpen()).toBe(!opens);
});

test("without a connection it opens for a new employee, and not for one whose PIN was refused before", async () => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  // Refuses every PIN, and answers the request for the list with the barista alone.
  jest.mocked(request).mockImplementation(async (path) => {
    if (path === "employees/device/pin") throw { error: "EMPLOYEE_INVALID" };
    return path.startsWith("partner/cache") ? { employees: [barista], timesheets: [] } : undefined;
  });
  const { store } = open();
  const enter = async (pin: string) => {
    type(pin);
    await act(() => jest.advanceTimersByTimeAsync(500));
    return store.getState().shop.employee;
  };
  expect(await enter(manager.PIN)).toBeNull();
  // From here on PINs are looked up in the store's list, without a request.
  act(() => void store.dispatch(updateSocketConnected(false)));
  // The barista wasn't in the list at the start, so their PIN opens the lock only if the list was
  // fetched after the refusal.
  expect([await enter(manager.PIN), await enter(barista.PIN)]).toEqual([null, barista]);
});

test.each([
  ["a PIN that the back office has just refused opens nothing", "EMPLOYEE_INVALID", null],
  ["a PIN that it could not look up still opens", "SERVER_ERROR", manager],
])("once the line is cut, %s, though the list hasn't come anew", async (_what, error, cashier) => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  jest
    .mocked(request)
    .mockImplementation((path) => (path === "employees/device/pin" ? Promise.reject({ error }) : noAnswer));
  // Apart from the PIN check no request is ever answered, so the list can't be replaced, and what
  // the refusal itself left behind decides the second try.
  const { store } = open();
  type(manager.PIN);
  await act(() => jest.advanceTimersByTimeAsync(500));
  act(() => void store.dispatch(updateSocketConnected(false)));
  type(manager.PIN);
  await act(() => jest.advanceTimersByTimeAsync(500));
  expect(store.getState().shop.employee).toEqual(cashier);
});

// Locking clears the mark of the running check, so the late answer no longer matches it and is
// dropped.
test("a PIN that is answered after the device was locked doesn't open it", async () => {
  // Replaced by the promise's own resolver once a request is made, which lets the test choose the
  // moment of the answer.
  let answer = (_employee: Employee) => {};
  jest.mocked(request).mockImplementation(() => new Promise((resolve) => (answer = resolve as never)));
  // Somebody has to be signed in, or the dialog shows no button to lock the device.
  const { store, isOpen } = open(barista);
  type(manager.PIN);
  fireEvent.press(screen.getByRole("button", { name: "Lock Device" }));
  // The async act lets the steps that wait for the answer finish before the check below.
  await act(async () => answer(manager));
  expect([store.getState().shop.employee, isOpen()]).toEqual([null, true]);
});
