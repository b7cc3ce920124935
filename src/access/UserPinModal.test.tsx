/*
 * Checks that a protected action runs only for a PIN that the back office has granted while the
 * same cashier was still at the register. The alert and the request are mocked, so each test
 * decides what the back office answers and when; `typePin` opens the dialog and types, and
 * `submitPin` also sends.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { exampleEmployees } from "@/records/examples";
import { setupStore } from "@/store/setupStore";
import { updateEmployee } from "@/store/slices/shop";
import { UserPinModal } from "./UserPinModal";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const action = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});

function typePin() {
  const modal = createRef<UserPinModal>();
  render(
    <Provider store={setupStore()}>
      <UserPinModal ref={modal} />
    </Provider>,
  );
  act(() => void modal.current!.open(action, []));
  fireEvent.changeText(screen.getByLabelText("Enter employee pin"), "1234");
}

async function submitPin() {
  typePin();
  fireEvent.press(screen.getByRole("button", { name: "Submit" }));
  // The timers are fake, so time has to be moved by hand; the async form also lets promises settle
  // in between.
  await act(() => jest.advanceTimersByTimeAsync(500));
}

test("a PIN that nobody has checked grants nothing, and the employee is told so", async () => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  jest.mocked(request).mockRejectedValue(new Error("Network request failed"));
  await submitPin();
  expect(action).not.toHaveBeenCalled();
  expect(systemAlert).toHaveBeenCalledWith("PIN Not Checked", expect.stringContaining("could not be reached"));
});

test("a PIN opens nothing once the register was locked before the answer came", async () => {
  const { dispatch } = setupStore();
  const unlock = () => dispatch(updateEmployee({ ...exampleEmployees.barista }));
  unlock();
  let answer = (_isGranted: boolean) => {};
  // Keeps the resolver of the latest request, so that the test can lock the register before it
  // answers.
  jest.mocked(request).mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  await submitPin();
  // The same employee comes back, and even so the earlier PIN must not count.
  dispatch(updateEmployee(null));
  unlock();
  await act(async () => answer(true));
  expect(action).not.toHaveBeenCalled();

  // The same again without a lock: now the action runs.
  await submitPin();
  await act(async () => answer(true));
  expect(action).toHaveBeenCalledTimes(1);

  // An open dialog must go away with the lock as well.
  typePin();
  act(() => void dispatch(updateEmployee(null)));
  expect(screen.queryByLabelText("Enter employee pin")).toBeNull();
});
