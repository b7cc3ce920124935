/*
 * Checks what the card dialog remembers between two openings: the Amex switch stays, the typed
 * number doesn't.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { createRef } from "react";
import type { PatronProfile } from "@/records/customers";
import { draw, pass, press } from "../../../tests/staffScreens";
import { SourceModal } from "./SourceModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("the dialog opens for the kind of card that it was left with, and without its number", async () => {
  const modal = createRef<SourceModal>();
  draw(<SourceModal ref={modal} onAdded={() => {}} />);
  const open = async () => {
    // An empty profile will do, because the patron isn't read until a card is added.
    act(() => modal.current?.open({} as PatronProfile));
    await pass();
  };
  await open();
  await press("Amex", "switch");
  fireEvent.changeText(screen.getByLabelText("Enter Card"), "378282246310005");
  // Cancelling sends nothing, so the switch must have been remembered when it was pressed.
  await press("Cancel");
  await open();
  expect(screen.getByRole("switch", { name: "Amex" })).toBeChecked();
  expect(screen.getByLabelText("Enter Card")).toHaveDisplayValue("");
});
