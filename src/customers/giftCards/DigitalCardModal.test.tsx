/*
 * Checks that a digital gift card can be sold while the register has no connection. The sheet is
 * opened through its ref, a phone number, a name and an amount are filled in, and the cart in the
 * store shows whether the line arrived.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { request } from "@/backoffice/request";
import { updateSocketConnected } from "@/store/slices/hardware";
import { draw, pass, press } from "../../../tests/staffScreens";
import DigitalCardModal from "./DigitalCardModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("a gift card for a phone number is sold in an outage, though the line swallows every question", async () => {
  // This promise never settles, so any step that waited for an answer would hang the sale and
  // leave the cart empty.
  jest.mocked(request).mockReturnValue(new Promise(() => {}));
  const dialog = createRef<ComponentRef<typeof DigitalCardModal>>();
  const { dispatch, getState } = draw(<DigitalCardModal ref={dialog} />);
  act(() => void dispatch(updateSocketConnected(false)));
  act(() => dialog.current!.open());
  await pass();
  fireEvent.changeText(screen.getByLabelText(/Recipient Phone/), "4155559876");
  await pass();
  fireEvent.changeText(screen.getByLabelText("Recipient Name"), "Nils Berg");
  fireEvent.changeText(screen.getByLabelText("Custom amount"), "2500");
  await press("Add");
  expect(getState().cart.items).toMatchObject([{ TYPE: "GIFT_CARD", TOTAL: 2500 }]);
});
