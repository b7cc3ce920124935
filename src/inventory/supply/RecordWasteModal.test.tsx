import { act, fireEvent, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { exampleEmployees } from "@/records/examples";
import { exampleIngredients } from "@/records/examples/stock";
import type { Ingredient } from "@/records/stock";
import { updateEmployee } from "@/store/slices/shop";
import { answer, draw, pass, press, refuse, sentTo } from "../../../tests/staffScreens";
import { RecordWasteModal } from "./RecordWasteModal";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");

test("a register that locks forgets the PIN, not the rest: the next person would book waste as somebody else", async () => {
  const modal = createRef<RecordWasteModal>();
  const { dispatch } = draw(<RecordWasteModal ref={modal} />);
  dispatch(updateEmployee(exampleEmployees.manager));
  answer({ "wastes/types": [{ ID: 1, NAME: "Spilled" }] });
  act(() => void modal.current!.open({ ID: 3, NAME: "Whole Milk" } as Ingredient));
  await pass();
  const entered = { "Employee PIN": "2580", "Quantity to Waste": "1.5" };
  for (const [label, text] of Object.entries(entered)) fireEvent.changeText(screen.getByLabelText(label), text);
  act(() => void dispatch(updateEmployee(null)));
  await pass();
  expect(screen.getByLabelText("Employee PIN")).toHaveDisplayValue("");
  expect(screen.getByLabelText("Quantity to Waste")).toHaveDisplayValue("1.5");
});

async function book() {
  const entered = { "Employee PIN": "2580", "Quantity to Waste": "1.5" };
  for (const [label, text] of Object.entries(entered)) fireEvent.changeText(screen.getByLabelText(label), text);
  for (const [list, entry] of Object.entries({ "Waste Type": "Spilled", Unit: "kg" })) {
    await press(list);
    await press(entry, "radio");
  }
  await press("Record Waste");
}

test("no other unit can be chosen once the waste is being booked", async () => {
  const modal = createRef<RecordWasteModal>();
  draw(<RecordWasteModal ref={modal} />);
  answer({ "wastes/types": [{ ID: 1, NAME: "Spilled" }], "wastes/record": () => new Promise(() => {}) });
  act(() => void modal.current!.open(exampleIngredients[0]!));
  await pass();
  await book();
  expect(sentTo("wastes/record")).toHaveLength(1);
  await press("Unit");
  expect(screen.queryByRole("radio")).toBeNull();
});

test("a wrong PIN is called that", async () => {
  const modal = createRef<RecordWasteModal>();
  draw(<RecordWasteModal ref={modal} />);
  answer({ "wastes/types": [{ ID: 1, NAME: "Spilled" }], "wastes/record": refuse("EMPLOYEE_INVALID") });
  act(() => void modal.current!.open(exampleIngredients[0]!));
  await pass();
  await book();
  screen.getByText("Employee PIN is invalid.");
});

test("what is left shows at once, also where the waste is booked after an outage, before events come again", async () => {
  const modal = createRef<RecordWasteModal>();
  const store = draw(<RecordWasteModal ref={modal} />);
  const beans = exampleIngredients[0]!;
  answer({
    "wastes/types": [{ ID: 1, NAME: "Spilled" }],
    [`recipes/ingredients/${beans.ID}`]: { ...beans, DISPLAY_STOCK: 3 },
  });
  act(() => void modal.current!.open(beans));
  await pass();
  await book();
  expect(store.getState().supply.data).toMatchObject([{ ID: beans.ID, DISPLAY_STOCK: 3 }]);
});
