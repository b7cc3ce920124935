import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { systemAlert } from "@/platform/alert";
import { UserPinModal } from "./UserPinModal";

jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/backoffice/request", () => ({ request: () => Promise.reject(new Error("Network request failed")) }));

test("a PIN that nobody has checked grants nothing, and the employee is told so", async () => {
  jest.useFakeTimers();
  jest.spyOn(console, "log").mockImplementation(() => {});
  const modal = createRef<UserPinModal>();
  const action = jest.fn();
  render(<UserPinModal ref={modal} />);
  act(() => void modal.current!.open(action, []));
  fireEvent.changeText(screen.getByLabelText("Enter employee pin"), "1234");
  fireEvent.press(screen.getByRole("button", { name: "Submit" }));
  await act(() => jest.advanceTimersByTimeAsync(500));
  expect(action).not.toHaveBeenCalled();
  expect(systemAlert).toHaveBeenCalledWith("PIN Not Checked", expect.stringContaining("could not be reached"));
});
