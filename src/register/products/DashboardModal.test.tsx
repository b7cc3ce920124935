import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { exampleMenu } from "@/records/examples/menu";
import { updateMenu } from "@/store/slices/menu";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import DashboardModal from "./DashboardModal";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");

test("what is chosen outlives a tap beside the dialog, and nothing looks chosen that comes too late to be saved", async () => {
  const modal = createRef<ComponentRef<typeof DashboardModal>>();
  const store = draw(<DashboardModal ref={modal} />);
  const [latte, other] = exampleMenu.products;
  answer({ "products/dashboard/9/batch": [] });
  act(() => {
    store.dispatch(updateMenu({ products: [latte!, other!] }));
    modal.current!.open({ ID: 9, NAME: "Favorites", TYPE: 0, ICON: null });
  });
  await pass();
  await press(latte!.NAME);
  fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true }));
  await pass();
  await press("No");
  fireEvent.press(screen.getByText("Save Changes"));
  fireEvent.press(screen.getByText(other!.NAME));
  expect(screen.getAllByText("Selected")).toHaveLength(1);
  await pass(1000);
  expect(sentTo("products/dashboard/9/batch")).toEqual([{ PRODUCTS: [String(latte!.ID)] }]);
});
