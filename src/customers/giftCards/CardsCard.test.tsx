/*
 * Checks when a gift card offers to change its balance, and that the offer ends with a change of
 * employee. One card is drawn once and led through the stages in order: setting off, setting on
 * with a manager, a refused pin, an accepted pin, and a cook at the register. Each stage builds on
 * the one before.
 */
import { act, screen } from "@testing-library/react-native";
import type { GiftCardRecord } from "@/records/customers";
import { exampleEmployees } from "@/records/examples";
import { updateEmployee, updateShop } from "@/store/slices/shop";
import { answer, draw, pass, press, sentTo, submit } from "../../../tests/staffScreens";
import CardsCard from "./CardsCard";

// What the card and the pin check receive comes from `answer`.
jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("the balance of a gift card is changed only where that is allowed, by who may, until the register locks", async () => {
  const card = { ID: 5, PAN_ID: "1111", BALANCE: 500 } as GiftCardRecord;
  answer({ "cards/5": card });
  const { dispatch } = draw(<CardsCard card={card} />);
  await pass();
  expect(screen.queryByText("Update Balance")).toBeNull();
  act(() => void dispatch(updateShop({ settings: { GIFT_CARD_POS_UPDATE: "1" } })));
  act(() => void dispatch(updateEmployee({ ...exampleEmployees.manager })));
  await press("Update Balance");
  // The refusal goes first, since the pin dialog has to stay open for the second try. `Number`
  // turns the two cases into 0 and 1 expected fields.
  for (const isPermitted of [false, true]) {
    answer({ "permissions/employee/checkadmin": isPermitted });
    await submit("Enter Employee Pin", "1234");
    await pass(1000);
    expect(screen.queryAllByLabelText("Add Amount")).toHaveLength(Number(isPermitted));
  }
  expect(sentTo("permissions/employee/checkadmin")[1]).toMatchObject({
    PERMISSIONS: ["GIFT_CARDS_EDIT_FULL", "TEAM_FULL"],
  });
  // The balance dialog is still open at this point, and has to vanish by itself.
  act(() => void dispatch(updateEmployee({ ...exampleEmployees.cook })));
  await pass();
  expect(screen.queryByLabelText("Add Amount")).toBeNull();
});
