/*
 * Runs the patron dialog against mocked requests to check how it guards a change of points. One
 * test covers the employee pin, the other a sum that has changed since the dialog was opened. Both
 * set the location's setting in the store before they open the dialog through its ref.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { examplePatrons } from "@/records/examples/customers";
import { updateShop } from "@/store/slices/shop";
import { alerts, answer, draw, press, sentTo, submit } from "../../../tests/staffScreens";
import PatronModal from "./PatronModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

/**
 * The points are fixed at 40 so that the typed 900, 60 and 110 all count as changes.
 */
const patron = { ...examplePatrons(1)[0]!, POINTS: 40 };
const PROFILE = `device/patron/${patron.ID}`;
/**
 * A profile is loaded and saved under the same path. A load carries no body, so dropping the empty
 * entries leaves the saves.
 */
const saved = () => sentTo(PROFILE).filter(Boolean);

test("where points are protected, only an employee who may gives some away", async () => {
  const modal = createRef<ComponentRef<typeof PatronModal>>();
  const store = draw(<PatronModal ref={modal} pointsWord="Points" updatePatron={() => {}} />);
  act(() => void store.dispatch(updateShop({ settings: { PIN_PROTECT_POINTS: "1" } })));
  act(() => modal.current!.open(patron));
  for (const isPermitted of [false, true]) {
    const allowed = { "permissions/employee/": isPermitted, "permissions/employee/checkadmin": isPermitted };
    answer({ ...allowed, [PROFILE]: patron });
    fireEvent.changeText(screen.getByLabelText("Points"), "900");
    await press("Save");
    await submit("Enter employee pin", "2468");
    // The count runs over both rounds: 0 after the refusal, then 1. The refused round leaves the
    // dialog open for the second.
    expect(saved()).toHaveLength(Number(isPermitted));
  }
  expect(alerts()).toEqual(["You do not have permission to edit patron points."]);
  expect(sentTo("permissions/employee/checkadmin")[0]).toMatchObject({
    PERMISSIONS: ["PATRONS_FULL", "MARKETING_FULL"],
  });
});

test("points that were earned since the profile was opened aren't overwritten: the new sum is shown first", async () => {
  const modal = createRef<ComponentRef<typeof PatronModal>>();
  const store = draw(<PatronModal ref={modal} pointsWord="Points" updatePatron={() => {}} />);
  act(() => void store.dispatch(updateShop({ settings: { PIN_PROTECT_POINTS: "0" } })));
  act(() => modal.current!.open(patron));
  // The dialog was opened with 40 points, but the back office now answers 90.
  answer({ [PROFILE]: { ...patron, POINTS: 90 } });
  fireEvent.changeText(screen.getByLabelText("Points"), "60");
  await press("Save");
  await press("Continue");
  expect([saved(), screen.getByLabelText("Points").props.value]).toEqual([[], "90"]);
  // The dialog now measures against 90, which still matches the back office, so this save goes
  // through.
  fireEvent.changeText(screen.getByLabelText("Points"), "110");
  await press("Save");
  expect(saved()).toMatchObject([{ POINTS: "110" }]);
});
