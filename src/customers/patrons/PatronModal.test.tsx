import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { examplePatrons } from "@/records/examples/customers";
import { updateShop } from "@/store/slices/shop";
import { alerts, answer, draw, press, sentTo, submit } from "../../../tests/staffScreens";
import PatronModal from "./PatronModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("where points are protected, only an employee who may gives some away", async () => {
  const modal = createRef<ComponentRef<typeof PatronModal>>();
  const patron = { ...examplePatrons(1)[0]!, POINTS: 40 };
  const store = draw(<PatronModal ref={modal} pointsWord="Points" updatePatron={() => {}} />);
  act(() => void store.dispatch(updateShop({ settings: { PIN_PROTECT_POINTS: "1" } })));
  act(() => modal.current!.open(patron));
  for (const isPermitted of [false, true]) {
    answer({ "permissions/employee/": isPermitted, "permissions/employee/checkadmin": isPermitted });
    fireEvent.changeText(screen.getByLabelText("Points"), "900");
    await press("Save");
    await submit("Enter employee pin", "2468");
    expect(sentTo(`device/patron/${patron.ID}`)).toHaveLength(Number(isPermitted));
  }
  expect(alerts()).toEqual(["You do not have permission to edit patron points."]);
  expect(sentTo("permissions/employee/checkadmin")[0]).toMatchObject({
    PERMISSIONS: ["PATRONS_FULL", "MARKETING_FULL"],
  });
});
