import { act, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { exampleEmployees } from "@/records/examples";
import { topSheet } from "@/ui/dialogs/openSheets";
import { answer, draw, pass, submit } from "../../../tests/staffScreens";
import ConnectedDriverModal, { type DriverModal, REMOVE_DRIVER } from "./DriverModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("a driver's bank comes up for whoever waits for it, and not above the sale of who has closed the question", async () => {
  const dialog = createRef<DriverModal>();
  draw(<ConnectedDriverModal ref={dialog} />);
  const DRAWER = { ID: 7, EMPLOYEE_ID: 31, DATE_OPEN: 1, AMOUNT_OPEN: 2000, ORDERS: [], PAYINS: [] };
  for (const hasClosed of [true, false]) {
    let reply = (_answer: object) => {};
    answer({ "delivery/driver": () => new Promise((resolve) => (reply = resolve)) });
    act(() => dialog.current!.open(REMOVE_DRIVER));
    await pass();
    await submit("Enter employee pin", exampleEmployees.manager.PIN);
    if (hasClosed) act(() => topSheet()!.goBack());
    await pass(500);
    await act(async () => reply({ NEEDS_CASH: true, DRAWER }));
    await pass(500);
    expect(screen.queryAllByText("Shift Summary")).toHaveLength(hasClosed ? 0 : 1);
  }
});
