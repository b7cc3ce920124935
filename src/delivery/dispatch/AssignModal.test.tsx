import { act, screen } from "@testing-library/react-native";
import { createRef } from "react";
import type { DeliveryOrder } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import { AssignModal } from "./AssignModal";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");

test("no other driver can be chosen once the orders are on their way to one", async () => {
  const modal = createRef<AssignModal>();
  const drivers = ["Theo", "Mara"].map((FULL_NAME, ID) => ({ ID, EMPLOYEE_ID: ID + 1, FULL_NAME }) as Timesheet);
  const getSelected = () => [{ DELIVERY: { ID: 5 } } as DeliveryOrder];
  draw(<AssignModal ref={modal} drivers={drivers} getSelected={getSelected} clearSelectedOrders={() => {}} />);
  answer({ "delivery/claim": () => new Promise(() => {}) });
  act(() => modal.current!.open());
  await pass();
  await press("Click to select");
  await press("Theo", "radio");
  await press("Submit");
  await press("Click to select");
  expect(screen.queryByRole("radio", { name: "Mara" })).toBeNull();
  expect(sentTo("delivery/claim")).toEqual([{ EMPLOYEE_ID: 1, ORDERS: [5] }]);
});
