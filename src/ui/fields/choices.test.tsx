import { fireEvent, render, screen } from "@testing-library/react-native";
import { Table } from "../table/Table";
import { EditableCounter } from "./EditableCounter";
import { ModalSelector } from "./ModalSelector";
import { ModalToggle } from "./ModalToggle";

const setFieldValue = jest.fn();
const form = (values: object) => ({ values, errors: {}, touched: {}, setFieldValue });

test.each([
  ["3", "2", "4"],
  ["0", "0", "1"],
  ["3.7", "2", "4"],
  ["-3", "0", "-2"], // sold more than was counted
  ["", "0", "1"],
  ["many", "0", "1"],
  [null, "0", "1"],
])("a counter at %j goes to %s and %s", (count, less, more) => {
  render(<EditableCounter options={form({ stock: { count } })} name="stock.count" />);
  fireEvent.press(screen.getByLabelText("minus"));
  expect(setFieldValue).toHaveBeenLastCalledWith("stock.count", less);
  fireEvent.press(screen.getByLabelText("plus"));
  expect(setFieldValue).toHaveBeenLastCalledWith("stock.count", more);
});

test.each([
  [1, 0],
  ["0", 0], // a text that isn't empty
  [0, 1],
  [undefined, 1],
])("a switch for %j writes %j", (value, written) => {
  render(<ModalToggle name="taxed" label="Taxed" options={form({ taxed: value })} />);
  fireEvent.press(screen.getByRole("switch"));
  expect(setFieldValue).toHaveBeenLastCalledWith("taxed", written);
});

test("a chip tells the form first, and a number isn't its text", () => {
  const calls: unknown[] = [];
  const chips = [5, 6].map((value) => ({ value, label: `${value} %` }));
  render(
    <ModalSelector
      label="Tip"
      name="tip"
      options={{ ...form({ tip: "5" }), setFieldValue: (...written) => calls.push(written) }}
      data={chips}
      onChange={(...heard) => calls.push(heard)}
    />,
  );
  expect(screen.getByLabelText("Tip")).toBeTruthy();
  for (const chip of screen.getAllByRole("radio")) expect(chip).not.toBeChecked();
  fireEvent.press(screen.getByText("6 %"));
  expect(calls).toEqual([
    ["tip", 6],
    [6, chips[1]],
  ]);
});

test("rows of a table unfold, except the footer", () => {
  const below = () => [{ name: "Register 1" }];
  const rows = [
    { ID: 1, name: "Point of Sale", EXPAND_ROWS: below },
    { ID: 2, name: "Total", EXPAND_ROWS: below },
  ];
  render(<Table isFixedColumnHeader isFooterIncluded columns={[{ id: "name", width: 100 }]} data={rows} />);
  fireEvent.press(screen.getByText("Total"));
  expect(screen.queryByText("Register 1")).toBeNull();
  fireEvent.press(screen.getByText("Point of Sale"));
  screen.getByText("Register 1");
  fireEvent.press(screen.getByText("Point of Sale"));
  expect(screen.queryByText("Register 1")).toBeNull();
});
