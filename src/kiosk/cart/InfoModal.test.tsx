/*
 * Checks that the contact dialog refuses an empty or blank name and leaves the stored one alone,
 * then accepts a real one.
 */
import { act, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { updateKiosk } from "@/store/slices/kiosk";
import { draw, pass, press, submit } from "../../../tests/staffScreens";
import { InfoModal } from "./InfoModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

/**
 * The dialog reads the order from its props, so it needs the store's connection; the ref still
 * reaches the dialog itself.
 */
const Connected = setupReduxConnection(["kiosk"])(InfoModal);

test("an order keeps a name to be called by", async () => {
  const dialog = createRef<InfoModal>();
  const store = draw(<Connected ref={dialog} />);
  act(() => void store.dispatch(updateKiosk({ name: "Ada Byron", phone: "12065550004" })));
  act(() => dialog.current!.open());
  await pass();
  // It opens on the phone tab.
  await press("Name", "tab");
  for (const name of ["", "  "]) {
    await submit("Edit the name for the order", name);
    screen.getByText("Name is required");
    expect(store.getState().kiosk.name).toBe("Ada Byron");
  }
  await submit("Edit the name for the order", "Grace");
  expect(store.getState().kiosk.name).toBe("Grace");
});
