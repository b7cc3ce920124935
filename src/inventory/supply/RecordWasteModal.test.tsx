import { act, fireEvent, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { exampleEmployees } from "@/records/examples";
import { exampleIngredients } from "@/records/examples/stock";
import type { Ingredient } from "@/records/stock";
import { updateEmployee } from "@/store/slices/shop";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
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

test("no other unit can be chosen once the waste is being booked", async () => {
  const modal = createRef<RecordWasteModal>();
  draw(<RecordWasteModal ref={modal} />);
  answer({ "wastes/types": [{ ID: 1, NAME: "Spilled" }], "wastes/record": () => new Promise(() => {}) });
  act(() => void modal.current!.open(exampleIngredients[0]!));
  await pass();
  const entered = { "Employee PIN": "2580", "Quantity to Waste": "1.5" };
  for (const [label, text] of Object.entries(entered)) fireEvent.changeText(screen.getByLabelText(label), text);
  for (const [list, entry] of Object.entries({ "Waste Type": "Spilled", Unit: "kg" })) {
    await press(list);
    await press(entry, "radio");
  }
  await press("Record Waste");
  expect(sentTo("wastes/record")).toHaveLength(1);
  await press("Unit");
  expect(screen.queryByRole("radio")).toBeNull();
});
