import { setRunning } from "@/running";
import { showAlert } from "./alerts";
import { tellNotSent } from "./tellNotSent";

jest.mock("./alerts", () => ({ showAlert: jest.fn() }));

test("a change that didn't reach the kitchen is told each time online, and once a sale offline", () => {
  jest.useFakeTimers();
  const fail = (connected: boolean, sale: number) => {
    setRunning({ store: { getState: () => ({ hardware: { connected }, register: { sale } }) } as never });
    jest.mocked(showAlert).mockClear();
    jest.advanceTimersByTime(2001);
    tellNotSent();
    tellNotSent();
    return jest.mocked(showAlert).mock.calls.length;
  };
  expect([fail(true, 1), fail(true, 1), fail(false, 2), fail(false, 2), fail(false, 3)]).toEqual([1, 1, 1, 0, 1]);
});
